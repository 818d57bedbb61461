/*
 * Answers the requests that read and change the settings of interfaces, in a table keyed by method
 * and path. Plain fields go through setField or changeInterfaces, with a report tag of their own
 * where they need one. Several other entries look up the record, write into it and, where a report
 * is due, send it themselves. Renaming and mosaics have functions of their own, since they must
 * look at other interfaces as well.
 */
import type { Body } from '../../../web/veskos/api/contract/index';
import type { INTERFACE_SETTING_ENDPOINTS } from '../../../web/veskos/api/contract/interfaces/settings';
import { HdcpMode, ThreeDSourceFormat } from '../../../web/veskos/foundation/enums/colour';
import { InterfaceType, PullStreamState } from '../../../web/veskos/foundation/enums/interface';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { Handlers } from '../handler';
import { refreshLayerSources } from '../layers/layerReports';
import { refuse } from '../Refusal';
import { requireFreeName } from '../requireFreeName';
import { findScreenOfOutput } from '../screens/lookups';
import { runSourceBackup } from '../system/runSourceBackup';
import { withChanges } from '../withChanges';
import { type Asked, changeInterfaces, setField } from './changeInterfaces';
import { pullStream, setAddress } from './ipPorts';
import { getCategory, getInterface, getSettings } from './lookups';
import { pickColour } from './pickColour';
import { reportInterfaces } from './reportInterfaces';
import { readSdiMatrix, setSdiMatrix } from './sdiMatrix';

const Tag = DeviceReportTag;

const INPUTS_PER_MOSAIC = 2;

export const settingHandlers: Handlers<typeof INTERFACE_SETTING_ENDPOINTS> = {
  'GET interface/list-detail': ({ device, query: { interfaceId } }) =>
    interfaceId === undefined ? device.interfaceList : [getInterface(device, interfaceId)],

  'PUT interface/general': rename,

  'PUT interface/hdcp': (step) =>
    changeInterfaces(step, (record, { hdcp: { enable, preset } }) => {
      // The preset is kept while HDCP is off and only actual falls back: preset 3 gives actual 3
      // with enable 1, but off with enable 0.
      record.hdcp = { enable, preset, actual: enable ? preset : HdcpMode.off };
    }),

  'PUT interface/image-quality': setField('imageQuality', Tag.interfaceColorAdjustTag),
  'PUT interface/cutout'(step) {
    setField('cutout', Tag.interfaceCutoutTag)(step);
    // Comes after the setField call, so that it runs with the new cutout already stored.
    runSourceBackup(step, step.device);
  },
  'PUT interface/cutout/color': pickColour,
  'PUT interface/remove-interlace': setField('removeInterlace'),
  'PUT interface/compatibility-mode'(step) {
    setField('compatibilityMode', Tag.interfaceCompatibilityModeTag)(step);
    reportInterfaces(step, step.device);
  },
  'PUT interface/reverseControl': setField('reverseControl'),
  'POST interface/mosaic': joinMosaic,

  'PUT interface/three-d'({ device, body, report }) {
    const entries = body.map(({ interfaceId, threeD: given }) => {
      const threeD = getSettings(getInterface(device, interfaceId), 'threeD');
      // A request may wrap the preset in presetSource or give its fields bare, as in {
      // sourceFormat: 1 }; both forms are merged into the stored preset.
      threeD.presetSource = withChanges(threeD.presetSource, 'presetSource' in given ? given.presetSource : given);
      // Checked after the merge, so a request without a format is judged by the stored one.
      if (!(threeD.presetSource.sourceFormat in ThreeDSourceFormat)) refuse('no such 3D format');
      // The console takes the reported record for the preset.
      return { interfaceId, threeD: threeD.presetSource };
    });
    report(device, Tag.interfaceThreeDTag, entries);
  },

  'PUT interface/input/driver'({ device, body }) {
    for (const { interfaceId, ...levels } of body) {
      // Levels that the request leaves out keep their values, and nothing is reported.
      Object.assign(getSettings(getInterface(device, interfaceId), 'inputDriver'), levels);
    }
  },

  'PUT interface/test-pattern': setField('testPattern'),
  'POST interface/sendmode': setField('sendMode'),

  'PUT interface/hdmi/output/driver'({ device, body: { interfaceId, ...driver } }) {
    Object.assign(getSettings(getInterface(device, interfaceId), 'hdmiOutputDriver'), driver);
  },

  'PUT interface/hdmi/output/mode'({ device, body: { interfaceId, mode }, report }) {
    getSettings(getInterface(device, interfaceId), 'hdmiOutputDriver').outputMode = mode;
    report(device, Tag.interfaceHdmiModeTag, { interfaceId, mode });
  },

  'PUT interface/dp/output/driver'({ device, body: { interfaceId, mode, preEmphasisLevel }, report }) {
    const driver = getSettings(getInterface(device, interfaceId), 'dpOutputDriver');
    // The level is stored as text but reported as a number: 3 becomes '3' in the record and stays
    // 3 in the report.
    Object.assign(driver, { mode, preEmphasisLevel: String(preEmphasisLevel) });
    report(device, Tag.interfaceDpDriverTag, { interfaceId, mode, preEmphasisLevel: Number(preEmphasisLevel) });
  },

  'PUT interace/mvr/aspect-ratio-lock'({ device, body }) {
    for (const { interfaceId, locked } of body) {
      const record = getInterface(device, interfaceId);
      record.aspectRatioLocked = withChanges(getSettings(record, 'aspectRatioLocked'), locked);
    }
  },

  'GET interface/output-display': ({ device, query }) =>
    query.interfaceType === InterfaceType.SDI_12G ? readSdiMatrix(device) : { groups: [], list: [] },
  'POST interface/output-display': setSdiMatrix,

  'PUT interface/ip': setAddress,
  'PUT interface/stream': pullStream,
  'GET interface/stream': ({ device, query }) => ({
    state: device.pullStreamStates[getInterface(device, query.interfaceId).interfaceId] ?? PullStreamState.noSignal,
  }),
};

/**
 * Gives interfaces new names, and carries each name on to the outputs of a screen and to the
 * layers, which hold names of their own.
 */
function rename(step: Asked<Body<'PUT interface/general'>>): void {
  const { device } = step;
  changeInterfaces(
    step,
    (record, { interfaceId, general: { name } }) => {
      // Only interfaces of the same category compete, so an input and an output may share a name.
      // Leaving out the record itself lets it be given the name it already has.
      const rivals = device.interfaceList.filter(
        (other) => other !== record && getCategory(other) === getCategory(record),
      );
      record.general.name = requireFreeName(
        name,
        rivals.map(({ general }) => general.name),
      );
      for (const output of findScreenOfOutput(device, interfaceId)?.mosaic.outputs ?? []) {
        if (output.interfaceId === interfaceId) output.name = name;
      }
    },
    [Tag.renameInputSourceTag, 'general'],
  );
  // Runs once, after all the new names are in place.
  refreshLayerSources(step, device);
}

function joinMosaic({ device, body, report }: Asked<Body<'POST interface/mosaic'>>): void {
  const record = getInterface(device, body.interfaceId);
  record.interfaceMacMosaic = withChanges(getSettings(record, 'interfaceMacMosaic'), body);
  // Counted after the record is written, so the newcomer is included: with inputs 1 and 3 in a
  // group, joining 3 again still counts 2, but joining 7 counts 3 and is refused. Groups of 0 and
  // below have no limit.
  const members = device.interfaceList.filter((input) => input.interfaceMacMosaic?.mosaicGroup === body.mosaicGroup);
  if (body.mosaicGroup > 0 && members.length > INPUTS_PER_MOSAIC) refuse(`mosaic group ${body.mosaicGroup} is full`);
  report(device, Tag.interfaceMosaicTag, record.interfaceMacMosaic);
}
