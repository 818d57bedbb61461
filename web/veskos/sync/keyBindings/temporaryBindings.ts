import { isEqual } from '../../../common/isEqual';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { DataChangeManager } from '../DataChangeManager';
import type { ShowState } from '../showState';
import { type BindingName, isSameObject } from './changeHabit';

/** The key on which the operator has put an object. */
export interface KeyChoice extends BindingName {
  positions: number[];
}

/** A key choice that is shown until the habit holds it. It ends with the project, and is never sent. */
export interface TemporaryBinding extends KeyChoice {
  /** When the choice was made, by `performance.now()`: the console's clock can be set. */
  createTime: number;
}

export function setTemporaryBindingData({ state, appLogger }: DataChangeManager, choices: readonly KeyChoice[]): void {
  const createTime = performance.now();
  state.temporaryBindingData = [
    ...state.temporaryBindingData.filter((old) => !choices.some((choice) => replaces(choice, old))),
    ...choices.map((choice) => ({ ...choice, businessId: String(choice.businessId), createTime })),
  ];
  appLogger('info', `设置临时图层,屏幕 绑定数据${JSON.stringify(state.temporaryBindingData)}`);
}

/**
 * Whether a new choice replaces an old one. A new layer also takes the key from the one that had it in the same region.
 */
const replaces = (choice: KeyChoice, old: KeyChoice) =>
  isSameObject(choice, old) ||
  (choice.businessType === CommandCategory.layer &&
    isSameObject({ ...choice, businessId: old.businessId }, old) &&
    isEqual(choice.positions, old.positions));

/** Drops the choices that the habit holds by now. */
export function clearTemporaryBindingData({ state, model, projectId }: DataChangeManager): void {
  const bindings = model.getActiveHabitConfig()?.keyPositions ?? [];
  dropWhere(state, (temporary) =>
    bindings.some(
      (held) =>
        String(held.projectId) === projectId &&
        held.positions?.[0] === temporary.positions[0] &&
        (isSameObject(held, temporary) || isSameObject({ ...held, originId: held.expandField ?? '' }, temporary)),
    ),
  );
}

/** Drops the choices for objects that are gone, since their ids are given again. */
export function dropTemporaryBindings(
  state: ShowState,
  businessType: CommandCategory,
  objects: readonly { id: string; originId: string }[],
): void {
  dropWhere(state, (temporary) =>
    objects.some(({ id, originId }) => isSameObject(temporary, { businessType, businessId: id, originId })),
  );
}

export function dropTemporaryLayerBindings(state: ShowState, isDropped: (binding: TemporaryBinding) => boolean): void {
  dropWhere(state, (binding) => binding.businessType === CommandCategory.layer && isDropped(binding));
}

function dropWhere(state: ShowState, isDropped: (binding: TemporaryBinding) => boolean): void {
  const kept = state.temporaryBindingData.filter((binding) => !isDropped(binding));
  if (kept.length < state.temporaryBindingData.length) state.temporaryBindingData = kept;
}
