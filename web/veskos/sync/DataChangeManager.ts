import type { CommandCategory } from '../foundation/enums/keyArea';
import type { BizDataModel } from '../worker/businessModel';
import { CommandBase } from '../worker/commandBase';
import type { WebWorkerFetch } from '../worker/httpClient';
import type { DataChangeCommand, DeviceStatus } from '../worker/protocol';
import { bindCommandEvents } from './dataChangeCommandEvents';
import { clearPanelBusinessData } from './handlers/project';
import { BindingRequests } from './keyBindings/BindingRequests';
import { type BoundObject, emptyBizBind } from './keyBindings/clearBindings';
import { clearTemporaryBindingData, type KeyChoice, setTemporaryBindingData } from './keyBindings/temporaryBindings';
import { SnapshotSender } from './sending/SnapshotSender';
import type { StateRequests } from './sending/StateRequests';
import { createShowState, type ShowState } from './showState';
import { MiniDeviceHandler } from './smallDevice';

/**
 * Keeps the desk's keys in step with the show. Commands only change `state`. The snapshot is derived from that and from
 * the model when it is due, so a burst of commands costs one snapshot, and no section can lag behind.
 */
export class DataChangeManager extends CommandBase<DataChangeCommand> {
  readonly state: ShowState = createShowState();
  readonly orlanminiHandler: MiniDeviceHandler = new MiniDeviceHandler(this);
  readonly sender: SnapshotSender = new SnapshotSender(this);
  readonly bindingRequests: BindingRequests = new BindingRequests(this);

  constructor(model: BizDataModel, webFetch: WebWorkerFetch) {
    super('DataChangeManager', model, webFetch);
    this.commandEvents = bindCommandEvents(this);
  }

  /** The id of the open project, or an empty text while none is open. */
  get projectId(): string {
    return String(this.model.getEngineCommonData()?.identify ?? '');
  }

  /** Says that something may have changed, and whose key has made it. No request follows if nothing has. */
  startDataChange(shownBy?: DeviceStatus): void {
    this.sender.request(shownBy);
  }

  /** Gives the requests that tell a desk what it shows: a small console, or the large desk. */
  getRequests(miniSn?: string): StateRequests {
    return miniSn ? this.orlanminiHandler.getRequests(miniSn) : this.sender.requests;
  }

  clearPanelBusinessData(): void {
    clearPanelBusinessData(this);
  }

  getEmptyScreenUid(): string | undefined {
    return this.state.emptyScreenInfo?.uid;
  }

  clearEmptyScreenInfo(): void {
    this.state.emptyScreenInfo = undefined;
  }

  /** Shows objects on the keys on which the operator created them, until the habit holds them. */
  setTemporaryBindingData(choices: readonly KeyChoice[]): void {
    setTemporaryBindingData(this, choices);
    this.startDataChange();
  }

  clearTemporaryBindingData(): void {
    clearTemporaryBindingData(this);
  }

  /** Takes objects off their keys. Resolves when the service has answered, whatever it said. */
  emptyBizBind(areaType: CommandCategory, objects: readonly BoundObject[]): Promise<void> {
    this.startDataChange();
    return emptyBizBind(this, areaType, objects);
  }

  /** Ends all sending. */
  stop(): void {
    this.sender.stop();
  }
}
