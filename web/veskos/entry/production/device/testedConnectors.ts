// The connectors that the interface tests work with, in the order in which they stand on the device.

import { getSlotName } from '../../../device/cards/describedCardNames';
import { isLinked as isOfOtherDevice } from '../../../device/connectors/inputGroups';
import { canFeedSdiMatrix } from '../../../device/connectors/sdiMatrix';
import { ConnectorBackupRole } from '../../../foundation/enums/deviceData';
import { InterfaceCategory, InterfaceType, LinkState } from '../../../foundation/enums/interface';
import { readDeviceInterfaceList, readDeviceXml } from '../../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import type { TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { listOnlineCards } from './connectorTypes';
import { sortInterfacesBySlotAndConnector } from './interfaceTools';

const { Input, Output } = InterfaceCategory;

const OPTICAL_TYPES = [InterfaceType.OPT, InterfaceType.Fiber_10G, InterfaceType.Fiber_40G, InterfaceType.OPT_Fiber];
/** The optical connectors that carry streams, and have a test of their own. */
const STREAM_TYPES = [InterfaceType.Fiber_25G, InterfaceType.Fiber_100G];
/** The connectors inside the device, into which nothing is plugged. */
const INNER_TYPES = [InterfaceType.InterSource, InterfaceType.MosaicSource];

const UNPLUGGED = [LinkState.noLink, LinkState.nonstandardNoLink, LinkState.superLoadNoLink, LinkState.noSignalBackup];

/** Whether a cable is plugged in. An output has a timing also without one, so only the link tells. */
export const isPluggedIn = ({ linkState }: Pick<InterfaceRecord, 'linkState'>) => !UNPLUGGED.includes(linkState);

const categoryOf = ({ auxiliaryInfo }: InterfaceRecord) => auxiliaryInfo.connectorInfo.interfaceType;

const listOnline = (sn: string) => {
  const slots = listOnlineCards(sn).map(({ slotId }) => slotId);
  return sortInterfacesBySlotAndConnector(
    readDeviceInterfaceList(sn).filter(({ interfaceIdObj }) => slots.includes(interfaceIdObj.slotId)),
  );
};

/** All inputs for cables with pictures, also those that do not work until others of their card stop. */
export const listPictureInputs = (sn: string) =>
  listOnline(sn).filter(
    (record) =>
      categoryOf(record) === Input &&
      !isOfOtherDevice(record) &&
      ![...INNER_TYPES, ...STREAM_TYPES].includes(record.type),
  );

export const listWorkingInputs = (sn: string) => listPictureInputs(sn).filter(canFeedSdiMatrix);

export const listPictureOutputs = (sn: string) =>
  listOnline(sn).filter((record) => {
    const { workMode } = record.auxiliaryInfo.connectorInfo;
    const hasOwnPicture = workMode === ConnectorBackupRole.main || workMode === ConnectorBackupRole.Split;
    return categoryOf(record) === Output && hasOwnPicture && !STREAM_TYPES.includes(record.type);
  });

export const listOpticalPorts = (sn: string) => listOnline(sn).filter(({ type }) => OPTICAL_TYPES.includes(type));

export const listStreamPorts = (sn: string) => listOnline(sn).filter(({ type }) => STREAM_TYPES.includes(type));

/** The values that the texts about a connector are filled with. */
export const describeConnector = (sn: string, { interfaceIdObj, general, auxiliaryInfo }: InterfaceRecord) => {
  const name = general.name || auxiliaryInfo.alias;
  return { name, interfaceName: name, slotNumber: getSlotName(interfaceIdObj.slotId, readDeviceXml(sn)) };
};

/** Chooses the connector that a test leaves alone: one that is plugged in already, or else the first. */
export const lockConnector = (connectors: readonly InterfaceRecord[]) => connectors.find(isPluggedIn) ?? connectors[0];

export const lockInput = ({ sn, fail }: TestRun): InterfaceRecord =>
  lockConnector(listWorkingInputs(sn)) ?? fail(formatProductionText({ id: 'production-no-input-interface' }));

export const lockOutput = ({ sn, fail }: TestRun): InterfaceRecord =>
  listPictureOutputs(sn)[0] ?? fail(formatProductionText({ id: 'production-no-output-interface' }));

/** Whether a connector can be the source of a layer now. */
export const canShowPicture = canFeedSdiMatrix;

/** Whether a device can show pictures. A sender for LED walls takes them in, but has no output for a display. */
export const hasPictures = ({ sn }: { sn: string }) =>
  listPictureInputs(sn).length > 0 && listPictureOutputs(sn).length > 0;

/** Says what a test leaves alone, and whether that is plugged in. */
export function tellLocked(
  { sn, note, log }: TestRun,
  lockedId: 'production-log43' | 'production-log44' | 'production-log45',
  record: InterfaceRecord,
): void {
  const isOutput = lockedId === 'production-log43';
  note(`${formatProductionText({ id: lockedId })} ${describeConnector(sn, record).name}`);
  if (isOutput) log(isPluggedIn(record) ? 'production-log57' : 'production-log58');
  else log(isPluggedIn(record) ? 'production-log55' : 'production-log56');
}
