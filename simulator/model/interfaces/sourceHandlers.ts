/*
 * Answers the requests about sources: lists of inputs, files being played, crops, merged sources,
 * groups, live backgrounds, shared inputs and network cameras. Short queries and the player are
 * handled here on the device's state, and the larger changes go to the functions of the
 * neighbouring modules. A handler receives a step, from which it takes the device, the body or
 * query, and the report function.
 */
import type { SOURCE_ENDPOINTS } from '../../../web/veskos/api/contract/interfaces/sources';
import { InterfaceType } from '../../../web/veskos/foundation/enums/interface';
import { PlayState } from '../../../web/veskos/foundation/enums/player';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { SourceLinkMode } from '../../../web/veskos/foundation/enums/source';
import type { PlayerFile } from '../../../web/veskos/foundation/types/interface';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import { changeCrop, createCrop, deleteCrop } from './crops';
import { describeCamera } from './describeCamera';
import { shareInputs, stopSharing } from './linkSharing';
import { createLiveBkg, deleteLiveBkgs, listLiveBkgs, renameLiveBkgs, updateLiveBkgs } from './liveBackgrounds';
import { getInterface, isInput } from './lookups';
import { mergeSources } from './mergedSources';
import { listPhysicalGroups } from './physicalGroups';
import { changeSourceGroups, createSourceGroup, deleteSourceGroups } from './sourceGroups';

/**
 * The type ties the keys to SOURCE_ENDPOINTS, so a handler must fit the contract of its endpoint.
 * Crops, groups and sharing take the step as it is, while deleteLiveBkgs wants device and body as
 * separate arguments too.
 */
export const sourceHandlers: Handlers<typeof SOURCE_ENDPOINTS> = {
  'GET interface/source/list': ({ device }) => ({ list: device.interfaceList.filter(isInput) }),

  'GET interface/internal-source/info': ({ device }) => ({
    list: device.interfaceList
      .filter(({ type, fileList }) => type === InterfaceType.InterSource || fileList)
      .map(({ interfaceId, fileList }) => ({ interfaceId, currentFileInfo: findCurrentFile(fileList) })),
  }),

  'PUT interface/player'({ body: { interfaceId, index }, device, report }) {
    const record = getInterface(device, interfaceId);
    // The file is looked up before anything is stopped, so an unknown index is refused while the
    // current file is still marked as playing. An interface without a file list ends in the same
    // refusal.
    const currentFileInfo = record.fileList?.find((file) => file.index === index) ?? refuse(`no file ${index}`);
    // Stopping all files first keeps at most one of them playing, which findCurrentFile relies on
    // when it takes the first match.
    for (const file of record.fileList ?? []) file.playState = PlayState.stopped;
    currentFileInfo.playState = PlayState.playing;
    // The report carries the same file object that was just set to playing, so it shows the new
    // state.
    report(device, DeviceReportTag.interfaceFileStateTag, [{ interfaceId, state: record.state, currentFileInfo }]);
  },

  'PUT interface/mosaic-source': mergeSources,

  'POST interface/crop-source': createCrop,
  'PUT interface/crop-source': changeCrop,
  'DELETE interface/crop-source': deleteCrop,

  'GET interface/group': ({ device }) => ({
    list: listPhysicalGroups(device.interfaceList.filter(({ linkInfo }) => linkInfo.isLink === SourceLinkMode.local)),
    sourceGroupList: device.inputSourceGroupList,
  }),
  'POST interface/group': createSourceGroup,
  'PUT interface/group': changeSourceGroups,
  'DELETE interface/group': deleteSourceGroups,

  'GET interface/live-bkg/list-detail': ({ device }) => ({ list: listLiveBkgs(device) }),
  'POST interface/live-bkg/create': createLiveBkg,
  'POST interface/live-bkg/update': updateLiveBkgs,
  'POST interface/live-bkg/general': renameLiveBkgs,
  'DELETE interface/live-bkg': (step) => deleteLiveBkgs(step, step.device, step.body),

  'PUT interface/link-share': shareInputs,
  'DELETE interface/link-share': stopSharing,

  'GET interface/ipc/list': ({ device }) => ({
    list: device.ipCameraList.map(({ sourceId, name, state }) => ({ interfaceId: sourceId, general: { name }, state })),
  }),
  'GET ipc/input/list': ({ device }) => ({ list: device.ipCameraList }),
  'GET ipc/stream/detail': ({ device, query }) => describeCamera(device, query.sourceId),
};

/**
 * Gives undefined when nothing plays, and also for an internal source that has no file list.
 */
const findCurrentFile = (files: readonly PlayerFile[] = []) =>
  files.find(({ playState }) => playState === PlayState.playing);
