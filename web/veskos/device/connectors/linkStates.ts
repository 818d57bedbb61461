import { SignalState } from '../../foundation/enums/interface';
import { PortLinkState, PortWorkMode } from '../../foundation/enums/ports';

const { nolink, link, noLinkCopy, linkCopy, noLinkBackup, linkBackup } = PortLinkState;

const SHOWN_STATES: Partial<Record<PortWorkMode, Partial<Record<PortLinkState, PortLinkState>>>> = {
  [PortWorkMode.Copy]: { [nolink]: noLinkCopy, [noLinkBackup]: noLinkCopy, [link]: linkCopy, [linkBackup]: linkCopy },
  [PortWorkMode.BackUp]: {
    [nolink]: noLinkBackup,
    [noLinkCopy]: noLinkBackup,
    [link]: linkBackup,
    [linkCopy]: linkBackup,
  },
};

/** Gives the state to show for a port. Ports that copy or back up another have link states of their own. */
export const getPortLinkState = ({ workMode, linkState }: { workMode: PortWorkMode; linkState: PortLinkState }) =>
  SHOWN_STATES[workMode]?.[linkState] ?? linkState;

export const countSignalInterfaces = (interfaces: readonly { state?: SignalState }[] | undefined) =>
  interfaces?.filter(({ state }) => state === SignalState.haveSignal || state === SignalState.haveSignalCopy).length ??
  0;
