import { isRecord } from '../../../../common/isRecord';
import { confirmChange } from '../../../../veskos/api/changes/confirmChange';
import {
  type ChangeReply,
  type Failure,
  failedReply,
  isSuccess,
  type ServiceReply,
} from '../../../../veskos/api/client/serviceReply';
import { DeviceXmlConsumeReader } from '../../../../veskos/device/utils/xml/readers';
import { shareListing } from '../../../../veskos/device/utils/xml/sharedMaps';
import { EchoStatus, OnOff } from '../../../../veskos/foundation/enums/screen';
import { tagSequence } from '../../../../veskos/foundation/ids/tagSequence';
import { logger } from '../../../../veskos/foundation/logging/logger';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import type { SourceBackupRecord, SourceBackupSetting } from '../../../../veskos/foundation/types/sourceBackup';
import { request } from '../../../client/request';
import { type KeptSections, newestOf, type SwitcherSections, useSwitcherStore } from './switcherStore';

export type SectionName = keyof SwitcherSections;

type Reader<Value> = (device: DeviceRecord) => Promise<Value | undefined>;

async function take<Data, Value>(reply: Promise<ServiceReply<Data>>, pick: (data: Data) => Value) {
  const answer = await reply;
  return isSuccess(answer) ? pick(answer.data) : undefined;
}

async function readDescription(device: DeviceRecord) {
  const ask = (para: number) => request('GET node/config-file', { device, query: { nodeId: device.nodeId, para } });
  const first = await ask(1);
  // Some devices know only the older form of the request.
  const reply = isSuccess(first) ? first : await ask(0);
  const listing = isSuccess(reply) && typeof reply.data === 'string' ? shareListing(reply.data) : undefined;
  return listing && new DeviceXmlConsumeReader(listing.data);
}

/** Lists the backup pairs that are at work, which are none while backups are switched off. */
export const listBackups = ({ enable, backup }: SourceBackupSetting): readonly SourceBackupRecord[] =>
  enable === OnOff.on ? backup : [];

/** The readers of the sections, in the order in which these are needed. Each gives nothing when it was refused. */
export const SECTION_READERS: { readonly [Name in SectionName]: Reader<SwitcherSections[Name]> } = {
  screens: (device) => take(request('GET screen/detail', { device }), ({ list }) => list),
  layers: (device) => take(request('GET layers/list-detail', { device }), ({ list }) => list),
  interfaces: (device) => take(request('GET interface/list-detail', { device }), (list) => list),
  groups: (device) => take(request('GET interface/group', { device }), ({ sourceGroupList }) => sourceGroupList),
  cameras: (device) => take(request('GET ipc/input/list', { device }), ({ list }) => list ?? []),
  description: readDescription,
  streams: (device) =>
    take(request('GET node/echo-status', { device, query: { nodeId: device.nodeId } }), ({ status, list }) =>
      status === EchoStatus.completed ? list : [],
    ),
  pictures: (device) => take(request('GET picture/list-detail', { device }), ({ list }) => list),
  backups: (device) =>
    take(request('GET system/ctrl/source-backup', { device }), ({ sourceBackup }) => listBackups(sourceBackup)),
};

/** The sections without which the tab cannot be used. Not every switcher has the others. */
export const ESSENTIAL_SECTIONS: readonly SectionName[] = ['screens', 'layers', 'interfaces', 'groups', 'description'];

/** Reads a section of the switcher, and says whether it came. What comes after the switcher was left is dropped. */
export async function readSection<Name extends SectionName>(name: Name): Promise<boolean> {
  const { device } = useSwitcherStore.getState();
  if (!device) return false;
  const newest = newestOf(name);
  const takeIn = newest.beginReading(tagSequence.next());
  const value = await SECTION_READERS[name](device).catch((error: unknown) =>
    logger.error('[switcher] a section could not be read', { sn: device.sn, name }, error),
  );
  if (value === undefined || newestOf(name) !== newest) return false;
  takeIn(value as KeptSections[Name]);
  return true;
}

/**
 * Sends a change to the switcher, and gives nothing once it was made. Without an answer the section that holds it is read,
 * and `isDone` looks for the change there. On the next switcher the same ids mean other things.
 */
export function confirmOnSwitcher<Name extends SectionName>(
  name: Name,
  request: Promise<ChangeReply>,
  isDone: (section: SwitcherSections[Name]) => boolean,
): Promise<Failure | undefined> {
  const { device } = useSwitcherStore.getState();
  const isSame = () => useSwitcherStore.getState().device?.sn === device?.sn;
  return confirmChange(
    request,
    async () => (isSame() && (await readSection(name)) ? undefined : failedReply()),
    () => isDone(useSwitcherStore.getState()[name]),
  );
}

/** Gives the records of all devices that the service knows. */
export async function readDevices(): Promise<readonly DeviceRecord[] | undefined> {
  const reply = await request('GET node/list-detail');
  return isSuccess(reply) && isRecord(reply.data) && 'list' in reply.data
    ? (reply.data.list as DeviceRecord[])
    : undefined;
}
