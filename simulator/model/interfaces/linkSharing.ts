/*
 * Lets devices use each other's inputs. Sharing puts a linked interface into the list of each
 * receiver, which remembers the serial number of the owner and the id of the input there. That
 * pair is the only tie between the two: it prevents duplicates when sharing again and finds the
 * linked interfaces when sharing ends. Ending it removes them from every device and then cleans up
 * whatever used them.
 */
import type { Body } from '../../../web/veskos/api/contract/index';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType, SourceLinkMode } from '../../../web/veskos/foundation/enums/source';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import { requireWritable } from '../deviceStatus';
import { reportEcho } from '../nodes/echo';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import type { Asked } from './changeInterfaces';
import { forgetLostSources } from './forgetLostSources';
import { getInput } from './lookups';
import { reportInterfaces } from './reportInterfaces';

/** The length of the text "xx:xx:xx", which identifies the other device. */
const IDENTIFY_LENGTH = 8;

/** The slot of linked interfaces. No card has it, so they are not taken for connectors of the receiver. */
const LINK_SLOT = 200;

/** Shares inputs: each receiver gets a linked interface that stands for the input. */
export function shareInputs(step: Asked<Body<'PUT interface/link-share'>>): void {
  const { device, body } = step;
  // A set, because one receiver can get several inputs in one request and should be reported once.
  const receivers = new Set<DeviceState>();
  for (const { interfaceId, sn } of body) {
    const input = getInput(device, interfaceId);
    // A linked interface cannot be passed on. Only the device that has the real input can share
    // it.
    if (input.linkInfo.isLink === SourceLinkMode.link) refuse(`input ${interfaceId} belongs to another device`);
    for (const receiver of listReceivers(step, device, sn)) {
      // A receiver that already has the input gets no second interface, but is still reported.
      if (!receiver.interfaceList.some(standsFor(input)))
        receiver.interfaceList.push(toLinked(device, input, receiver));
      receivers.add(receiver);
    }
    input.linkInfo.shared = OnOff.on;
  }
  step.report(device, DeviceReportTag.linkSharingOnTag, {
    shareIds: body.map(({ interfaceId }) => ({ shareId: interfaceId })),
  });
  for (const changed of [device, ...receivers]) reportInterfaces(step, changed);
  for (const receiver of receivers) reportEcho(step, receiver);
}

/** Shares an input as it was before the first start. The receiver has cut a piece out of it. */
export function seedSharedInput(owner: DeviceState, interfaceId: number, receiver: DeviceState): void {
  // There is no step here, so nothing is reported. The linked interface takes its id before the
  // crop does: with a last id of 20, the interface becomes 21 and its crop 22.
  const input = getInput(owner, interfaceId);
  const linked = toLinked(owner, input, receiver);
  const crop = { xRatio: 0, yRatio: 0, widthRatio: 50_000, heightRatio: 50_000 };
  const cropId = ++receiver.lastSourceId;
  linked.crops.push({
    cropId,
    cropIdObj: { sourceId: linked.interfaceId },
    name: `${input.general.name} corner`,
    crop,
  });
  receiver.interfaceList.push(linked);
  input.linkInfo.shared = OnOff.on;
}

/** Ends the sharing of inputs, for either end. The linked interfaces go, with their crops. */
export function stopSharing(step: Asked<Body<'DELETE interface/link-share'>>): void {
  const named = step.body.map(({ interfaceId }) => getInput(step.device, interfaceId));
  unshare(
    step,
    named.map((record) => {
      // A linked interface is traced back to the input of its owner, while an own input stands for
      // itself. If interface 21 points to input 5 of another device, that input 5 is unshared, so
      // all receivers lose it and not just the one that asked.
      const { sn, sourceId } = record.linkInfo.sourceInfo ?? {};
      return sn && sourceId ? getInput(step.getDevice(sn), sourceId) : record;
    }),
  );
}

/** Takes the inputs of any devices back from all that have got them. */
export function unshare(step: Step, inputs: InterfaceRecord[]): void {
  for (const device of Object.values(step.state.devices)) {
    const own = inputs.filter(({ sn }) => sn === device.baseInfo.sn);
    for (const { linkInfo } of own) linkInfo.shared = OnOff.off;
    if (own.length > 0) {
      step.report(device, DeviceReportTag.linkSharingOffTag, {
        shareIds: own.map(({ interfaceId }) => ({ shareId: interfaceId })),
      });
    }

    // A device can be an owner and a receiver in the same call, so both parts run for each device.
    const linked = inputs.flatMap((input) => device.interfaceList.filter(standsFor(input)));
    if (linked.length === 0) continue;
    // The interfaces must leave the list before the cleanup, which detects lost sources by no
    // longer finding them.
    device.interfaceList = device.interfaceList.filter((record) => !linked.includes(record));
    step.report(device, DeviceReportTag.deleteLinkSourceTag, { list: linked.map(({ interfaceId }) => interfaceId) });
    forgetLostSources(step, device);
    reportEcho(step, device);
  }
}

/**
 * A named device takes precedence over the members of the group. The device itself is left out
 * either way, so naming it is refused just like having no group.
 */
function listReceivers({ getDevice }: Step, { baseInfo }: DeviceState, namedSn?: string): DeviceState[] {
  const members = baseInfo.linkInfo?.groupInfo.groupDevices.map(({ sn }) => sn) ?? [];
  const others = (namedSn ? [namedSn] : members).filter((sn) => sn !== baseInfo.sn);
  return others.length > 0 ? others.map((sn) => requireWritable(getDevice(sn))) : refuse('no device is linked');
}

/**
 * Both values are compared because ids are counted per device, and two devices can each have an
 * input 5. An interface without source information matches nothing.
 */
const standsFor =
  ({ sn, interfaceId }: InterfaceRecord) =>
  ({ linkInfo: { sourceInfo } }: InterfaceRecord) =>
    sourceInfo?.sn === sn && sourceInfo.sourceId === interfaceId;

function toLinked(
  { baseInfo: { sn, mac } }: DeviceState,
  input: InterfaceRecord,
  receiver: DeviceState,
): InterfaceRecord {
  // Linked interfaces, crops and live backgrounds of the receiver draw on this one counter, so
  // their ids do not collide with each other.
  const interfaceId = ++receiver.lastSourceId;
  // A MAC address of "aa:bb:cc:dd:ee:ff" gives "dd:ee:ff".
  const identify = mac.slice(-IDENTIFY_LENGTH);
  const sourceInfo = { identify, sn, sourceId: input.interfaceId, sourceType: LayerSourceType.input };
  const linked = snapshot(input);
  linked.auxiliaryInfo.group = { id: interfaceId, physicalGroupId: interfaceId };
  return {
    ...linked,
    interfaceId,
    sn: receiver.baseInfo.sn,
    slotId: LINK_SLOT,
    interfaceIdObj: { slotId: LINK_SLOT, connectorId: interfaceId },
    crops: [],
    interfaceMacMosaic: undefined,
    linkInfo: { isLink: SourceLinkMode.link, shared: OnOff.off, sourceInfo },
  };
}
