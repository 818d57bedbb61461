import { getPortLinkState } from '../../device/connectors/linkStates';
import { LinkState } from '../../foundation/enums/interface';
import { PortLinkState, PortWorkMode } from '../../foundation/enums/ports';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import type { FiberPort } from '../../foundation/types/device';
import type { NetPortRecord } from '../../foundation/types/topology';
import { locatePorts, useBoxMaintain } from '../maintain/boxMaintainPresenter';

export const PORT_STATE_TEXTS: Readonly<Record<PortLinkState, MessageId>> = {
  [PortLinkState.nolink]: 'monitor-no-link',
  [PortLinkState.link]: 'monitor-linked',
  [PortLinkState.noLinkCopy]: 'port-state-copy-no-link',
  [PortLinkState.linkCopy]: 'port-state-copy-linked',
  [PortLinkState.noLinkBackup]: 'port-state-backup-no-link',
  [PortLinkState.linkBackup]: 'port-state-backup-linked',
};

/** Gives what to show of a port's link. The ports behind a fibre port copy or back up others as that does. */
export function readPortState(
  { fiberPortId, linkState, backupState }: Pick<NetPortRecord, 'fiberPortId' | 'linkState' | 'backupState'>,
  fibers: readonly Pick<FiberPort, 'fiberPortId' | 'workMode'>[] = [],
): PortLinkState {
  const ofFiber = fibers.find((fiber) => fiberPortId && fiber.fiberPortId === fiberPortId)?.workMode;
  return getPortLinkState({
    workMode: ofFiber || (backupState === OnOff.on ? PortWorkMode.BackUp : PortWorkMode.none),
    linkState: linkState === LinkState.normalLink ? PortLinkState.link : PortLinkState.nolink,
  });
}

/** Lets the cabinets on a port blink, and those on no other. A second call for the same port ends it. */
export async function toggleLocating(sn: string, netportID: number): Promise<void> {
  const located = useBoxMaintain.getState().located[sn] ?? [];
  const others = located.filter((id) => id !== netportID).map((id) => ({ sn, netportID: id }));
  // The requests do not wait for each other, so that leaving the page or a further click finds all that blinks.
  await Promise.all([
    others.length > 0 && locatePorts(others, false),
    locatePorts([{ sn, netportID }], !located.includes(netportID)),
  ]);
}
