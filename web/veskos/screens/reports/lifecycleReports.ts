// Screens that come, go and get other names.
import * as v from 'valibot';
import { filledText, listOf } from '../../api/contract/fields';
import { deviceManager } from '../../device/core/DeviceManager';
import { changeEach, changeNamed, dropWhere, putItems, replaceAll } from '../../device/reports/listChanges';
import { mergeReported } from '../../device/reports/mergeReported';
import { aboutSection, oneOrMany, readAgain, withBody } from '../../device/reports/readReport';
import type { ReportHandlers } from '../../device/reports/reportBus';
import { logNormalScreenStore } from '../../device/screenRules/logNormalScreenStore';
import { isScreenSource } from '../../device/sources/sourceKinds';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { forgetScreens } from '../lifecycle/deleteScreens';
import { changeScreenList, changeSuperScreens } from '../model/changeScreenShares';
import { fetchAllScreenList } from '../model/loadScreens';
import { readScreen, useScreenStore } from '../stores/screenStore';
import { type EntryReport, entriesOf, namesShare, patchShares } from './screenEntries';
import { SHARE } from './shareSchema';

interface NameEntry {
  screenName?: string;
  general?: { name?: string };
}

const DROPPED_SEQ = -1;

const NAMED = { guid: filledText, name: v.string() };
const SUPER_SCREEN = v.object({ ...NAMED, normalScreenList: v.nullish(listOf({ guid: filledText }), []) });

export const lifecycleHandlers: ReportHandlers = {
  [Tag.screenListTag]: aboutSection(DeviceStoreKey.screenList, v.array(SHARE), (sn, shares, { protocolHeader }) => {
    if (protocolHeader?.seq === DROPPED_SEQ) return;
    handleScreenListReport(sn, shares);
  }),
  [Tag.createNormalScreenTag]: aboutSection(DeviceStoreKey.screenList, oneOrMany(SHARE), (sn, created) =>
    changeScreenList(sn, (shares) => putItems(shares, 'guid', created)),
  ),
  [Tag.deleteNormalScreenTag]: handleScreenDeletion,
  [Tag.updateNormalScreenNameDataTag]: applyScreenNameReport,

  [Tag.createSuperScreenTag]: withBody(SUPER_SCREEN, (screen) =>
    changeSuperScreens((screens) => putItems(screens, 'guid', [screen])),
  ),
  [Tag.updateSuperScreenNameTag]: withBody(v.object(NAMED), (named) =>
    changeSuperScreens((screens) => changeNamed(screens, 'guid', [named], (old, { name }) => ({ ...old, name }))),
  ),
  [Tag.deleteSuperScreenTag]: withBody(listOf({ guid: filledText }), (deleted) =>
    forgetScreens(deleted.map(({ guid }) => guid).filter(readScreen)),
  ),
};

/** Reads all screens again, as super screens belong to no device whose reading would bring out a late report. */
const readAllAgain = () => void fetchAllScreenList();
export const superScreenRereads: ReportHandlers = {
  [Tag.createSuperScreenTag]: readAllAgain,
  [Tag.updateSuperScreenNameTag]: readAllAgain,
  [Tag.deleteSuperScreenTag]: readAllAgain,
};

/** A device may list only the screens that have changed. Whether the others are gone, only a reading tells. */
function handleScreenListReport(sn: string, shares: DeviceScreenInfo[]): void {
  const before = useScreenStore.getState().normalScreenList;
  const guids = new Set(shares.map(({ guid }) => guid));
  const coversAll = (list: readonly DeviceScreenInfo[]) => list.every(({ guid }) => guids.has(guid));
  const isPartial = !coversAll(readDeviceScreenList(sn));
  changeScreenList(sn, (old) => (coversAll(old) ? replaceAll : putItems)(old, 'guid', shares));
  if (isPartial) readAgain(sn, DeviceStoreKey.screenList);

  const changed = useScreenStore.getState().normalScreenList.filter((screen) => !before.includes(screen));
  if (changed.length > 0) logNormalScreenStore(changed, '[handleScreenListReport]');
}

/**
 * Handles the report of a deleted screen. A device sends the same report when it only leaves a screen. Whether the
 * other shares go on, the service knows.
 */
function handleScreenDeletion(report: EntryReport): void {
  const { sn } = report.protocolHeader;
  const entries = entriesOf(report);
  const isNamed = (share: DeviceScreenInfo) => entries.some((entry) => namesShare(entry, share));
  const named = [...entries, ...readDeviceScreenList(sn).filter(isNamed)].flatMap(({ guid }) => guid ?? []);
  const guids = [...new Set(named)].filter(readScreen);
  changeScreenList(sn, (shares) => dropWhere(shares, isNamed));
  const isLeft = (guid: string) => useScreenStore.getState().normalScreenList.some((screen) => screen.guid === guid);
  const forgetGone = () => forgetScreens(guids.filter((guid) => !isLeft(guid)));
  if (guids.some(isLeft)) void fetchAllScreenList().then(forgetGone);
  else forgetGone();
}

const renameShares = patchShares(({ screenName, general }: NameEntry) => {
  const name = screenName || general?.name || undefined;
  return { name, general: { name } };
});

/** Layers that show the screen carry its name. Only those of the same device can mean it by its id. */
export function applyScreenNameReport(report: EntryReport<NameEntry>): void {
  const { sn } = report.protocolHeader;
  renameShares(report);
  const renamed = readDeviceScreenList(sn).filter((share) => entriesOf(report).some((one) => namesShare(one, share)));
  deviceManager.changeDeviceSection(sn, DeviceStoreKey.layerList, (layers) =>
    changeEach(layers, (layer) => withSourceName(layer, renamed)),
  );
}

function withSourceName(layer: LayerRecord, screens: readonly DeviceScreenInfo[]): LayerRecord {
  const general = layer.source?.general;
  if (!isScreenSource(general?.sourceType)) return layer;
  const sourceName = screens.find(({ screenId }) => screenId === general.sourceId)?.general.name;
  return mergeReported(layer, { source: { general: { sourceName } } });
}
