import * as v from 'valibot';
import { keepIfEqual } from '../../../common/isEqual';
import { id, listOf, recordOf } from '../../api/contract/fields';
import { SelfCheckType } from '../../foundation/enums/diagnostics';
import { isMember } from '../../foundation/enums/memberName';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import type { PowerSupply, SelfCheckInfo } from '../../foundation/types/deviceMaintenance';
import type { DeviceLinkStatus, GenlockInfo, OneCtrlMultiEntry } from '../../foundation/types/deviceSettings';
import { deviceManager } from '../core/DeviceManager';
import { findLinkStatus } from '../core/linkRelations';
import { changeNamed, putItems } from './listChanges';
import { mergeReported, type Patch } from './mergeReported';
import { mergeSelfCheckInfo } from './mergeSelfCheckInfo';
import { aboutSection, type BodySchema, changesSection, logged, readAgain, wholeRecord } from './readReport';
import type { ReportHandlers } from './reportBus';

const place = v.object({ slotId: id, connectorId: id });
// The USB ports of each type are numbered for themselves.
const usbPlace = v.object({ slotId: id, connectorId: id, type: id });
type Place = v.InferOutput<typeof place> & { type?: number };
const isSamePlace = (a: Place, b: Place) =>
  a.slotId === b.slotId && a.connectorId === b.connectorId && a.type === b.type;

const setsBaseInfo = <Body>(
  schema: BodySchema<Body>,
  toPatch: (body: Body, old: DeviceRecord) => Patch<DeviceRecord>,
) => changesSection(Key.baseInfo, schema, (old, body) => old && mergeReported(old, toPatch(body, old)));

function withLinkStates<Key extends string, Port extends Record<Key, Place> & { linkState: number }>(
  ports: Port[] | undefined,
  key: Key,
  entries: (Record<Key, Place> & { linkState: number })[],
): Port[] | undefined {
  return ports?.map((port) => {
    const linkState = entries.findLast((entry) => isSamePlace(entry[key], port[key]))?.linkState ?? port.linkState;
    return { ...port, linkState };
  });
}

export const deviceStateReportHandlers: ReportHandlers = {
  [Tag.bitRateTag]: logged(
    '设备码率设置上报',
    setsBaseInfo(v.object({ bitRate: v.number() }), (fields) => fields),
  ),
  [Tag.networkPortLinkTag]: setsBaseInfo(
    listOf({ networkportIdObj: place, linkState: id }),
    (entries, { network }) => ({
      network: withLinkStates(network, 'networkportIdObj', entries),
    }),
  ),
  [Tag.usbLinkTag]: setsBaseInfo(listOf({ usbIdObj: usbPlace, linkState: id }), (entries, { usb }) => ({
    usb: withLinkStates(usb, 'usbIdObj', entries),
  })),

  [Tag.powerSupplyTag]: aboutSection(
    Key.deviceMonitorInfo,
    v.object({ powers: v.array(wholeRecord<PowerSupply>({ customId: v.string() })) }),
    (sn, { powers }) => {
      deviceManager.changeDeviceSection(sn, Key.deviceMonitorInfo, (old) => {
        if (!old) return old;
        const changed = changeNamed(old.monitorStatus.powers, 'customId', powers, mergeReported);
        return mergeReported(old, { monitorStatus: { powers: [...changed] } });
      });
      // The states of the slots contain the power supplies a second time. These states are not reported, so they are
      // read again.
      readAgain(sn, Key.deviceMonitorInfo);
    },
  ),

  [Tag.genlockTag]: changesSection(Key.genlockInfo, wholeRecord<GenlockInfo>({ genlock: recordOf() }), (old, info) =>
    keepIfEqual(old, { ...old, ...info }),
  ),
  [Tag.genlockStatusTag]: logged(
    '节点 genlock 状态上报',
    changesSection(Key.genlockStatusInfo, v.looseObject({ genlockStatus: id }), keepIfEqual),
  ),

  [Tag.selfCheckTag]: aboutSection(
    Key.selfCheckInfo,
    wholeRecord<SelfCheckInfo>({ parts: listOf({ slotId: id, section: v.array(recordOf()) }) }),
    (sn, reported) => {
      // Other checks, such as those of the factory, are none of the operator's business.
      if (reported.checkType !== undefined && !isMember(SelfCheckType, reported.checkType)) return;
      const modelId = readDeviceBaseInfo(sn)?.modelId;
      deviceManager.changeDeviceSection(sn, Key.selfCheckInfo, (old) => mergeSelfCheckInfo(old, reported, modelId));
    },
  ),

  [Tag.uniformControlTag]: changesSection(
    Key.oneCtrlMultiStatus,
    v.array(wholeRecord<OneCtrlMultiEntry>({ modelId: id, advanceCtrl: v.array(recordOf()) })),
    (old, entries) => old && putItems(old, 'modelId', entries),
  ),

  // The report is about a section, because a device may also tell of those that it is cascaded with.
  [Tag.deviceLinkRelationTag]: aboutSection(
    Key.linkStatus,
    v.array(wholeRecord<DeviceLinkStatus>({ sn: v.string(), previousDeviceIps: v.array(v.string()) })),
    (_, links) => {
      for (const { sn } of links) {
        deviceManager.changeDeviceSection(sn, Key.linkStatus, (old) => keepIfEqual(old, findLinkStatus(sn, links)));
      }
    },
  ),
};
