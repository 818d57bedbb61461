import { repeatChange } from '../../api/changes/repeatChange';
import type { ChangeReply } from '../../api/client/serviceReply';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import type { Body } from '../../api/contract/index';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { DataChangeManager } from '../DataChangeManager';
import type { BoundObject } from './clearBindings';

/** A key that the default habit has given away. */
export interface NewKey extends BoundObject {
  areaType: CommandCategory;
  keyPosition: number;
}

const UNBINDING_WAY = 1;
const BIND_CHOSEN = 'POST vexhub/video-station/position/singleBinding';

/**
 * Tells the service of changes to the active habit. One request at a time, so that a clearing never overtakes the
 * binding that follows it. One without an answer is sent again, since the worker counts it as made.
 */
export class BindingRequests {
  private last: Promise<void> = Promise.resolve();

  constructor(private readonly manager: DataChangeManager) {}

  bind(keys: readonly NewKey[]): Promise<void> {
    const range = this.getKeyRange();
    if (!range || keys.length === 0) return Promise.resolve();
    const body = keys.map(({ areaType, keyPosition, id, originId }) => ({
      ...range,
      areaType,
      keyPosition,
      businessObject: { id, originId, ...(areaType !== CommandCategory.preset && { expandField: originId }) },
    }));
    return this.queue(() =>
      this.manager.webFetch.send('POST vexhub/video-station/position/batchBinding', { body, headers: OWN_DESK }),
    );
  }

  /** Binds an object to the key that the operator has chosen for it. */
  bindChosen(key: Omit<Body<typeof BIND_CHOSEN>, 'configId' | 'habitId' | 'projectId'>): Promise<void> {
    const range = this.getKeyRange();
    if (!range) return Promise.resolve();
    const body = { ...range, ...key };
    return this.queue(() => this.manager.webFetch.send(BIND_CHOSEN, { body, headers: OWN_DESK }));
  }

  clear(areaType: CommandCategory, objects: readonly BoundObject[]): Promise<void> {
    const range = this.getKeyRange();
    if (!range || objects.length === 0) return Promise.resolve();
    const businessObjects = objects.map(({ id, originId }) => ({ id, originId }));
    const body = { ...range, areaType, businessObjects, unbindingWay: UNBINDING_WAY } as const;
    return this.queue(() =>
      this.manager.webFetch.send('POST vexhub/video-station/position/clearBinding', { body, headers: OWN_DESK }),
    );
  }

  private getKeyRange() {
    const { model, projectId } = this.manager;
    const habit = model.getActiveHabitConfig();
    return habit && projectId ? { configId: habit.configId, habitId: habit.id, projectId } : undefined;
  }

  private queue(send: () => Promise<ChangeReply>): Promise<void> {
    this.last = this.last.then(async () => void (await repeatChange(send)));
    return this.last;
  }
}
