/*
 * Makes the two kinds of parts that cards are filled with, single connectors and the groups around
 * them. Both start from common defaults, which the caller can replace through others, and both
 * share one highlight. The icons of a connector follow from its type unless the caller passes a
 * state.
 */
import { ConnectorBackupRole } from '../../../foundation/enums/deviceData';
import { InterfaceType } from '../../../foundation/enums/interface';
import { type PanelElement, PanelElementType, type PanelPosition, type PanelSize } from './panelLayout';

/**
 * Serves both as the source of the type PanelStateName and as the default list of iconsOf.
 */
const SIGNAL_STATES = [
  'noSignal',
  'haveSignal',
  'haveSignalCopy',
  'noSignalCopy',
  'disabled',
  'superload',
  'superLoadCopy',
  'haveSignalBackup',
  'noSignalBackup',
  'astableSignal',
  'astableSignalCopy',
  'astableSignalBackup',
] as const;

export type PanelStateName = (typeof SIGNAL_STATES)[number];

/** The states whose icon is that of another. */
const SHARED_ICONS: Partial<Record<PanelStateName, PanelStateName>> = {
  superLoadCopy: 'superload',
  haveSignalBackup: 'haveSignal',
  noSignalBackup: 'noSignal',
};

/** The state for which two sets of icons have a spelling of their own. */
const OTHER_SPELLING = { 78: 'disable', 98: 'disable' } as Readonly<Record<number, string | undefined>>;

/**
 * Maps each state to an icon name. For 98, disabled gives "icon-interface-98-disable" and
 * superLoadCopy gives "icon-interface-98-superload". A state without a special case keeps its own
 * name.
 */
export function iconsOf(iconNumber: number, states: readonly PanelStateName[] = SIGNAL_STATES): Record<string, string> {
  const spell = (state: PanelStateName) =>
    (state === 'disabled' && OTHER_SPELLING[iconNumber]) || SHARED_ICONS[state] || state;
  return Object.fromEntries(states.map((state) => [state, `icon-interface-${iconNumber}-${spell(state)}`]));
}

const RING = { backgroundColor: 'var(--selected-soft)', boxShadow: '0 0 0 2px var(--selected)' };

/**
 * Every part refers to this same object, so changing it on one part would change all.
 */
export const HIGHLIGHT: PanelElement['status'] = {
  default: { backgroundColor: 'transparent', boxShadow: 'none' },
  hover: RING,
  selected: RING,
};

/**
 * A field in others replaces the default even when it is undefined, so leave supportSelect out to
 * keep it true.
 */
export const connectorPart = (
  id: string,
  subType: number,
  position: PanelPosition,
  size: PanelSize,
  others: Partial<PanelElement> = {},
): PanelElement => ({
  id,
  type: PanelElementType.interface,
  subType,
  position,
  size,
  supportSelect: true,
  status: HIGHLIGHT,
  abnormalStatus: {},
  options: {},
  state: iconsOf(subType),
  ...others,
});

/** Makes a frame around connectors that belong together. Their places are relative to the group. */
export const groupPart = (
  id: string,
  kind: number,
  position: PanelPosition,
  size: PanelSize,
  elements: readonly PanelElement[],
  others: Partial<PanelElement> & { templateId?: string; templateKind?: number; groupPosition?: PanelPosition } = {},
): PanelElement => {
  // These three describe the template and are split off so that they do not land on the element
  // itself. Without a templateId the template takes the id of the group, and spellSlotId stays
  // unset.
  const { templateId, templateKind = kind, groupPosition, ...rest } = others;
  return {
    id,
    type: PanelElementType.interfaceGroup,
    subType: kind,
    position,
    size,
    supportSelect: true,
    status: HIGHLIGHT,
    customElement: {
      id: templateId ?? id,
      type: PanelElementType.interfaceGroup,
      subType: templateKind,
      supportSelect: rest.supportSelect ?? true,
      size,
      position: { left: 0, top: 0 },
      options: {},
      ...(templateId && { spellSlotId: true }),
      ...(groupPosition && { groupPosition }),
      elements,
    },
    ...rest,
  };
};

const { main, copy } = ConnectorBackupRole;

/** The 100G fibre connectors of a card that has them. The second repeats the first. */
export const FIBER_100G_PAIR = [
  { type: InterfaceType.Fiber_100G, index: 0, workMode: main },
  { type: InterfaceType.Fiber_100G, index: 1, workMode: copy },
] as const;

/** The SDI connectors of the same card. */
export const SDI_12G_CONNECTORS = [8, 9, 10, 11].map((index) => ({
  type: InterfaceType.SDI_12G,
  index,
  workMode: main,
}));
