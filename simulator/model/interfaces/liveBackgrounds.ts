/*
 * Keeps the live backgrounds of a device: creates, changes, renames and deletes them, and reports
 * them to the consoles. Changes go into the stored items first and are then checked against the
 * screen, its other backgrounds and the available sources. Changes to existing backgrounds also
 * refresh the layers that may show them. Entries that leave with their full content pass through
 * one function that works out usage and current sources afresh, so stored values for these are not
 * relied on.
 */
import type { Body } from '../../../web/veskos/api/contract/index';
import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType, LiveBkgType } from '../../../web/veskos/foundation/enums/source';
import type { LiveBkgItem } from '../../../web/veskos/foundation/types/source';
import type { Report } from '../command';
import { refreshLayerSources } from '../layers/layerReports';
import { findSource, listLayersOfSource } from '../layers/layerSources';
import { refuse } from '../Refusal';
import { requireFreeName } from '../requireFreeName';
import { findScreenByGuid } from '../screens/lookups';
import type { DeviceState, ServiceState } from '../state';
import { getSourceInUse } from '../system/backupPairs';
import { type Step, UNASKED } from '../transact';
import type { Asked } from './changeInterfaces';

export const SLOTS_PER_SCREEN = 4;

export function createLiveBkg(step: Asked<Body<'POST interface/live-bkg/create'>>) {
  const { device, body } = step;
  // The id comes after the spread, so one in the request is overridden.
  const item = { ...body, id: ++device.lastSourceId };
  device.liveBkgSourceList.push(item);
  // The item is already in the list at this point. The check leaves out the item's own id, so it
  // does not collide with itself.
  requireSound(device, item);
  reportLiveBkgs(step, device, DeviceReportTag.liveBkgCreateTag, [item]);
  return listOfScreens(device, [item]);
}

export function updateLiveBkgs(step: Asked<Body<'POST interface/live-bkg/update'>>) {
  const { device, body } = step;
  // All changes are applied before the first check. Two backgrounds in slots 1 and 2 can thus swap
  // places in one request, which checking them one at a time would refuse.
  const items = body.map((changed): LiveBkgItem => Object.assign(getLiveBkg(device, changed.id), changed));
  for (const item of items) requireSound(device, item);
  reportLiveBkgs(step, device, DeviceReportTag.liveBkgEditTag, items);
  refreshLayerSources(step, device);
  return listOfScreens(device, items);
}

export function renameLiveBkgs(step: Asked<Body<'POST interface/live-bkg/general'>>): void {
  const { device, body } = step;
  for (const { id, general } of body) {
    const item = getLiveBkg(device, id);
    // Names are given one after another, so each check sees the names that earlier entries of the
    // same request have received. An item is not its own neighbour and may keep its name.
    item.name = requireFreeName(
      general.name,
      listNeighbours(device, item).map(({ name }) => name),
    );
  }
  step.report(device, DeviceReportTag.liveBkgRenameTag, body);
  refreshLayerSources(step, device);
}

/** Deletes live backgrounds. A layer that showed one of them is empty afterwards. */
export function deleteLiveBkgs(step: Step, device: DeviceState, doomed: { id: number }[]): void {
  if (doomed.length === 0) return;
  // Every id is looked up before the list changes, so an unknown one is refused while all
  // backgrounds are still there.
  const ids = doomed.map(({ id }) => getLiveBkg(device, id).id);
  device.liveBkgSourceList = device.liveBkgSourceList.filter(({ id }) => !ids.includes(id));
  step.report(
    device,
    DeviceReportTag.liveBkgDeleteTag,
    ids.map((id) => ({ id })),
  );
  refreshLayerSources(step, device);
}

export function reportLiveBkgs(
  { report }: Step,
  device: DeviceState,
  tag: DeviceReportTag,
  items: LiveBkgItem[],
): void {
  // Nothing is sent for an empty list. The cleanup after lost sources relies on this and passes
  // its result on unchecked.
  if (items.length > 0) report(device, tag, describe(device, items));
}

export const listLiveBkgs = (device: DeviceState) => describe(device, device.liveBkgSourceList);

/** Reports the live backgrounds of a device. A console that connected while it was away does not have them yet. */
export function reportLiveBkgList({ report }: Step, device: DeviceState): void {
  // A device that is offline or has no screens is skipped, by the same condition as in the
  // greeting below.
  if (!device.baseInfo.online || device.screenList.length === 0) return;
  report(device, DeviceReportTag.liveBkgListTag, listLiveBkgs(device));
}

/** Reports all live backgrounds to a console that connects, before it has asked for any. */
export function greetWithLiveBkgs({ devices }: ServiceState): Report[] {
  return Object.values(devices)
    .filter(({ baseInfo, screenList }) => baseInfo.online && screenList.length > 0)
    .map((device) => ({
      tag: DeviceReportTag.liveBkgListTag,
      header: { sn: device.baseInfo.sn, ...UNASKED },
      body: listLiveBkgs(device),
    }));
}

/**
 * Completes the entries of live backgrounds. Whether one is in use follows from the layers, and what it shows from the
 * backups, whatever a request has claimed.
 */
function describe(device: DeviceState, items: LiveBkgItem[]): LiveBkgItem[] {
  return items.map((item) => {
    const layers = listLayersOfSource(device, { sourceId: item.id, sourceType: LayerSourceType.liveBKG });
    // The primary source stays in the entry, while id and type name the source in use, which can
    // be its backup. The stored item is not touched, because new objects are built.
    const sourceList = item.sourceList.map((source) => {
      const { sourceId, sourceType } = getSourceInUse(device, source.primary);
      return { ...source, id: sourceId, type: sourceType };
    });
    return { ...item, sourceList, isUsed: layers.length > 0 ? OnOff.on : OnOff.off };
  });
}

/**
 * The reply covers all backgrounds on the screens concerned, not just the changed ones. Changing
 * one of three on a screen returns all three.
 */
function listOfScreens(device: DeviceState, items: LiveBkgItem[]) {
  const guids = items.map(({ screenGuid }) => screenGuid);
  return {
    list: describe(
      device,
      device.liveBkgSourceList.filter(({ screenGuid }) => guids.includes(screenGuid)),
    ),
  };
}

const getLiveBkg = ({ liveBkgSourceList }: DeviceState, id: number) =>
  liveBkgSourceList.find((item) => item.id === id) ?? refuse(`no live background ${id}`);

const listNeighbours = ({ liveBkgSourceList }: DeviceState, { id, screenGuid }: LiveBkgItem) =>
  liveBkgSourceList.filter((other) => other.screenGuid === screenGuid && other.id !== id);

/**
 * Returns nothing and refuses at the first broken rule. The order is screen, name, slot, then
 * sources and outputs.
 */
function requireSound(device: DeviceState, item: LiveBkgItem): void {
  const screen = findScreenByGuid(device, item.screenGuid) ?? refuse(`no screen ${item.screenGuid}`);
  const neighbours = listNeighbours(device, item);
  requireFreeName(
    item.name,
    neighbours.map(({ name }) => name),
  );
  // Slot 4 is the last one, so 5 is refused even on a screen without other backgrounds.
  if (item.serial > SLOTS_PER_SCREEN || neighbours.some(({ serial }) => serial === item.serial)) {
    refuse(`slot ${item.serial} is not free`);
  }

  // A background for the whole screen needs no matching output. For other types, each output must
  // be part of the mosaic of the screen.
  const isOfScreen = (outputId: number) =>
    item.type === LiveBkgType.screen || screen.mosaic.outputs.some(({ interfaceId }) => interfaceId === outputId);
  // Only the primary sources are looked up here, and an empty source list passes.
  if (!item.sourceList.every(({ outputId, primary }) => isOfScreen(outputId) && findSource(device, primary))) {
    refuse('a source or an output of the live background is missing', ReplyCode.LIVE_BKG_RESOURCE);
  }
}
