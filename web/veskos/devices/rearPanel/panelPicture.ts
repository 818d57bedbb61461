// The states that the connectors show on the picture of a rear panel.
import { type InterfaceType, SignalState } from '../../foundation/enums/interface';
import { memberName } from '../../foundation/enums/memberName';
import { logger } from '../../foundation/logging/logger';
import { INTERFACE_CATEGORY } from '../../foundation/tables/interfaceIcons';

/** Keeps a state for each element. An element hears only of its own, so one signal draws one connector again. */
export class PanelPicture {
  readonly #states = new Map<string, string>();
  readonly #watchers = new Map<string, Set<() => void>>();

  /** Sets the state of an element. It has the name of a `SignalState`, but "superload" is written so. */
  updatePanelState(elementId: string, state: string): void {
    if (this.#states.get(elementId) === state) return;
    this.#states.set(elementId, state);
    for (const watcher of this.#watchers.get(elementId) ?? []) watcher();
  }

  readonly read = (elementId: string): string | undefined => this.#states.get(elementId);

  readonly watch = (elementId: string, onChange: () => void): (() => void) => {
    const watchers = this.#watchers.get(elementId) ?? new Set();
    this.#watchers.set(elementId, watchers.add(onChange));
    return () => watchers.delete(onChange);
  };
}

type Connector<Id extends string, State extends string> = { readonly [Key in Id]?: string } & {
  readonly [Key in State]?: SignalState;
};

interface Device<Id extends string, State extends string> {
  subcards: readonly { connectors?: readonly Connector<Id, State>[] }[];
}

const OVERLOADED = SignalState[SignalState.superLoad];

export const toPanelStateName = (name: string) => (name === OVERLOADED ? name.toLowerCase() : name);

/**
 * Shows the signals of all connectors. The two fields name the id of a connector's element and its state. With an
 * `override` every connector shows that state.
 */
export function showSignalStates<Id extends string, State extends string>(
  { subcards }: Device<Id, State>,
  idField: Id,
  override: string | undefined,
  stateField: State,
  picture: PanelPicture,
): void {
  for (const connector of subcards.flatMap(({ connectors = [] }) => connectors)) {
    const elementId = connector[idField];
    if (!elementId) continue;
    const name = override ?? memberName(SignalState, connector[stateField]) ?? 'noSignal';
    picture.updatePanelState(elementId, toPanelStateName(name));
  }
}

/**
 * Finds the interfaces that an element stands for. A group names its first connector and, after a colon, the numbers of
 * all: "4-31044-4:4-5-6-7".
 */
export function findTargetInterfaces<Interface extends { uuid: string }>(
  targetUuid: string,
  deviceData: { subcards: readonly { connectors?: readonly Interface[] }[] } | undefined,
): Interface[] {
  if (!deviceData) {
    logger.warn('查找其他接口时出错：deviceData为空', targetUuid);
    return [];
  }
  const [prefix = '', parts] = targetUuid.split(':');
  if (!prefix) {
    logger.warn('查找其他接口时出错：targetUuid格式不正确', targetUuid);
    return [];
  }
  const all = deviceData.subcards.flatMap(({ connectors = [] }) => connectors);
  const card = prefix.split('-').slice(0, -1).join('-');
  const wanted = parts ? parts.split('-').map((part) => `${card}-${part}`) : [prefix];
  return wanted.flatMap((uuid) => all.find((one) => one.uuid === uuid) ?? []);
}

/** Gives the name of a connector's icon. The outlined form is the one that is drawn over a dark ground. */
export function buildInterfaceIconKey(type: InterfaceType, state: string, isHorizontal: boolean, isOutlined: boolean) {
  const category = INTERFACE_CATEGORY[type] ?? '';
  const key = `interfaces-${category}${isHorizontal ? '' : '-v'}-${category}_${state}`;
  return isOutlined ? key.replace(/_(?=[^_]*$)/, '_line_') : key;
}

const ICON_KEY = /^interfaces-(.+?)(-v)?-(\1_line_.+)$/;

/** Gives the address of an outlined icon. A vertical icon has the same picture, which is turned when it is drawn. */
export function toIconAddress(key: string): string | undefined {
  const [, category, , file] = ICON_KEY.exec(key) ?? [];
  return category && new URL(`assets/svg/interfaces/${category}/${file}.svg`, document.baseURI).href;
}
