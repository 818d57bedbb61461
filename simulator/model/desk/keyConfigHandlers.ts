/*
 * Answers the requests that list, create, save, activate, delete, export, import and share the key
 * configurations of a desk. The addressed desk is looked up with `findDesk`, so one handler serves
 * both the service's own desk and a small console. Files from the disk and from uploads meet in
 * `importConfig`, which adds them like a new copy. A saved or activated configuration is reported
 * under the owner of its desk, while an arrival from another console is reported for the service
 * itself.
 */
import { join } from 'node:path';
import {
  CONFIG_DAMAGED_MESSAGE,
  CONFIG_LIMIT_MESSAGE,
  type KEY_CONFIG_ENDPOINTS,
  MAX_CUSTOM_CONFIG_COUNT,
} from '../../../web/veskos/api/contract/desk/keyConfigs';
import { ConfigShareState, ConfigUseState, ConsoleDeviceModel } from '../../../web/veskos/foundation/enums/deskConfig';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { CustomConfig } from '../../../web/veskos/foundation/types/deskConfig';
import type { Handlers, RequestStep } from '../handler';
import type { Files } from '../machine';
import { refuse } from '../Refusal';
import type { ServiceState } from '../state';
import type { Step } from '../transact';
import { nameConfigFile, readConfigFile, writeConfigFile } from './configFile';
import { addConfig, completeLayout, deleteConfig, getConfig, listConfigs, putInUse, renameConfig } from './configs';
import { toDiskPath } from './diskPath';
import { findDesk, findDeskOwner } from './findDesk';
import { keepPicture } from './keepPicture';
import { showModel } from './keys/panel';
import type { Desk } from './sections';

/**
 * Query and body differ from endpoint to endpoint. Without them, the helpers below can take the
 * step of whichever handler calls them.
 */
type DeskStep = Omit<RequestStep, 'query' | 'body'>;

export const keyConfigHandlers: Handlers<typeof KEY_CONFIG_ENDPOINTS> = {
  'GET vexhub/video-station/key/custom-config-list': (step) =>
    listConfigs(findDesk(step), step.query.deviceModel).map(
      ({ configID, configName, isDefault, deviceModel, state, resourceDir }) => ({
        configID,
        configName,
        isDefault,
        deviceModel,
        state,
        resourceDir,
      }),
    ),

  'GET vexhub/video-station/key/custom': (step) => getConfig(findDesk(step), step.query.configID),

  'POST vexhub/video-station/key/custom'(step) {
    const { deviceModel, configName } = step.body;
    const desk = findDesk(step);
    // A desk has configurations just for the models it can be, so an empty list means that this
    // model is not one of them.
    if (listConfigs(desk, deviceModel).length === 0) refuse(`this desk is no model ${deviceModel}`);
    return { configID: addConfig(desk, deviceModel, configName, step.body).configID };
  },

  'PUT vexhub/video-station/key/custom'(step) {
    const { configID, deviceModel, configName } = step.body;
    const desk = findDesk(step);
    // The model in the body must match the stored one, or a layout could land on a desk with other
    // keys.
    const config = getConfigOfModel(desk, configID, deviceModel);
    if (config.isDefault && deviceModel !== ConsoleDeviceModel.orlanmini) {
      refuse('the default configuration cannot be changed');
    }
    // The name of the default configuration stays, because the page shows it translated and sends that back.
    if (!config.isDefault) renameConfig(desk, config, configName);
    // Writes into the object that the desk holds, so its id and its state of use stay as they are
    // unless the completed layout brings its own.
    Object.assign(config, completeLayout(desk, step.body));
    // Only a configuration in use is reported, since the page takes the reported one for the active one.
    if (config.state === ConfigUseState.used) reportActiveConfig(step, config);
  },

  'DELETE vexhub/video-station/key/custom'(step) {
    // The set drops repeated ids, since a second pass would look for a configuration that is
    // already gone.
    for (const configID of new Set(step.body.configIDs)) deleteConfig(findDesk(step), configID);
  },

  'PUT vexhub/video-station/key/custom-config-attr'(step) {
    const desk = findDesk(step);
    const config = getConfig(desk, step.body.configID);
    // A save leaves the name of a default configuration alone without a word, but here the name is
    // the whole request, so it is refused.
    if (config.isDefault) refuse('the default configuration cannot be renamed');
    renameConfig(desk, config, step.body.configName);
  },

  'GET vexhub/video-station/key/active-custom': (step) =>
    listConfigs(findDesk(step), step.query.deviceModel).find(({ state }) => state === ConfigUseState.used) ??
    refuse(`this desk is no model ${step.query.deviceModel}`),

  'PUT vexhub/video-station/key/active-custom-config'(step) {
    const desk = findDesk(step);
    const config = getConfigOfModel(desk, step.body.configID, step.body.deviceModel);
    // Each model has its own configuration in use, so just those of the same model are handed over
    // to be switched.
    putInUse(config, listConfigs(desk, config.deviceModel));
    showModel(desk, config.deviceModel);
    reportActiveConfig(step, config);
  },

  'POST vexhub/video-station/key/image/import'(step) {
    const { srcPath = '', configID } = step.form.fields;
    // The result is not needed. The call is there to refuse an unknown configuration before a
    // picture is kept for it.
    getConfig(findDesk(step), Number(configID));
    return keepPicture(step.machine.files, step.machine.disk.read(toDiskPath(srcPath)));
  },

  'POST vexhub/video-station/key/custom/export'(step) {
    const { configIDs, path, deviceMode } = step.body;
    const { disk, files } = step.machine;
    // All files are made before any is written, because a refusal cannot take a written file back.
    const written = configIDs
      .map((configID) => getConfigOfModel(findDesk(step), configID, deviceMode))
      .map((config) => ({ name: nameConfigFile(config), bytes: writeConfigFile(config, files) }));
    // A small console answers with paths for download and needs no folder. Only for the service's
    // own desk are the files written to the disk.
    if (findDeskOwner(step)) return { resPath: written.map(({ name, bytes }) => offerDownload(files, name, bytes)) };
    const folder = toDiskPath(path ?? refuse('no folder'));
    for (const { name, bytes } of written) disk.write(join(folder, name), bytes);
    return {};
  },

  'PUT vexhub/video-station/key/custom/import'(step) {
    for (const path of step.body.paths) importConfig(step, step.machine.disk.read(toDiskPath(path)));
  },

  'POST vexhub/video-station/key/custom/import-stream': importUploads,

  'GET vexhub/console-list'({ state, query, report }) {
    // A desktop console can stand in for every model.
    const models = [...query.modelIds.split(',').map(Number), ConsoleDeviceModel.pc];
    // The consoles are not in the answer. Each match goes out as a report of its own.
    for (const { deviceIp, consoleModel } of state.otherConsoles) {
      if (models.includes(consoleModel)) report(null, DeviceReportTag.consoleDiscoveryTag, { deviceIp, consoleModel });
    }
  },

  'POST vexhub/video-station/key/custom/configShare'(step) {
    // The ids are looked up before the first target is served, so an unknown one stops the request
    // before anything is shared.
    const configs = step.body.configIDs.map((configID) => getConfig(findDesk(step), configID));
    // Targets that took the configurations are left out, so an empty list means that sharing
    // worked everywhere.
    return step.body.shareTarget.flatMap(({ targetIP }) => {
      const message = shareConfigs(step.state, configs, targetIP);
      return message ? { targetIP, message } : [];
    });
  },

  'POST vexhub/video-station/key/custom/configUpload'(step) {
    // The argument is evaluated first, so a file that is refused on import leads to no report of
    // an arrival.
    reportArrival(step, importUploads(step), step.form.fields.sourceIP);
  },

  'GET vexhub/video-station/key/custom/localIP': ({ state }) => ({ ips: listOwnAddresses(state) }),
};

function getConfigOfModel(desk: Desk, configID: number, model: ConsoleDeviceModel): CustomConfig {
  const config = getConfig(desk, configID);
  return config.deviceModel === model ? config : refuse(`configuration ${configID} is of another model`);
}

function reportActiveConfig(step: DeskStep, { configID, deviceModel }: CustomConfig): void {
  step.report(findDeskOwner(step), DeviceReportTag.deskConfigTag, { configID, deviceModel });
}

function importUploads(step: DeskStep): CustomConfig[] {
  return step.form.files.map(({ bytes }) => importConfig(step, bytes));
}

/**
 * The model comes from the file and not from the request. A file for a model that this desk cannot
 * be gets the same message as a damaged one.
 */
function importConfig(step: DeskStep, bytes: Uint8Array | undefined): CustomConfig {
  const desk = findDesk(step);
  const content = readConfigFile(bytes, step.machine.files);
  if (listConfigs(desk, content.deviceModel).length === 0) refuse(CONFIG_DAMAGED_MESSAGE);
  return addConfig(desk, content.deviceModel, content.configName, content);
}

/** Shares configurations with another console. Gives the reason when that did not take them. */
function shareConfigs(state: ServiceState, configs: CustomConfig[], targetIP: string): string | undefined {
  const target = state.otherConsoles.find(({ deviceIp }) => deviceIp === targetIP);
  if (!target || target.isOffline) return 'device offline';
  // A target takes configurations of its own model, and a `pc` takes those of every model.
  const fits = ({ deviceModel }: CustomConfig) => [deviceModel, ConsoleDeviceModel.pc].includes(target.consoleModel);
  if (!configs.every(fits)) return CONFIG_DAMAGED_MESSAGE;
  // The whole batch must fit. With a limit of 128, a target that holds 127 takes one
  // configuration, but of two it takes neither.
  if (target.configNames.length + configs.length > MAX_CUSTOM_CONFIG_COUNT) return CONFIG_LIMIT_MESSAGE;
  target.configNames.push(...configs.map(({ configName }) => configName));
  return undefined;
}

/** Reports configurations that another console has sent. */
export function reportArrival({ state, report }: Step, configs: CustomConfig[], sourceIP = ''): void {
  report(null, DeviceReportTag.sharedConfigTag, {
    targetIP: listOwnAddresses(state)[0],
    sourceIP,
    statue: ConfigShareState.success,
    fileInfos: configs.map(({ configName }) => ({ configName })),
  });
}

/** Keeps a file for download, and gives its path. The name under which it is to be saved follows at the end. */
const offerDownload = (files: Files, name: string, bytes: Uint8Array) =>
  `/${files.keep(bytes, 'profile')}/${encodeURIComponent(name)}`;

function listOwnAddresses({ consoleSystem }: ServiceState): string[] {
  // Ports can have the same address. The set keeps the order of the ports, and `reportArrival`
  // names the first address as the target.
  return [...new Set(consoleSystem.ethernet.infos.map(({ ip }) => ip))];
}
