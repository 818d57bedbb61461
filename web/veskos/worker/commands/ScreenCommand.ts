import { pause } from '../../../common/pause';
import { confirmChange } from '../../api/changes/confirmChange';
import { type Failure, failedReply } from '../../api/client/serviceReply';
import { ScreenCommandCode as Code } from '../../foundation/enums/commands';
import type { MessageId } from '../../foundation/messages/lookup';
import type { BizDataModel } from '../businessModel';
import { CommandBase } from '../commandBase';
import type { WebWorkerFetch } from '../httpClient';
import { type DeviceStatus, type KeyCommand, PageMessageKind, WorkerMessageType } from '../protocol';
import { canDeleteNow, type DeletableScreen, removeScreens } from './screenDelete';

/** For so long the page may still hear of a deletion that was not answered. */
const REPORT_LIMIT_MS = 1000;

/** Runs the screen keys of the desk. None of them is put off. */
export class ScreenCommand extends CommandBase {
  /** The screens that are being deleted. A second press of the key must not delete them again. */
  private readonly leaving = new Set<string>();

  constructor(model: BizDataModel, webFetch: WebWorkerFetch) {
    super('屏幕', model, webFetch);
    this.commandEvents = {
      [Code.screenCreate]: ({ index }) => this.post(Code.screenCreate, { keyPosition: index }),
      [Code.screenSelect]: (key, status) => this.choose(Code.screenSelect, key, status),
      [Code.screenUnselect]: (key, status) => this.choose(Code.screenUnselect, key, status),
      [Code.screenDelete]: (key) => this.screenDelete(key),
      [Code.screenDeleteMuti]: () => this.screenDeleteMuti(),
    };
  }

  private choose(tag: Code, { payload }: KeyCommand, status?: DeviceStatus): void {
    if (!payload?.uid) return;
    this.model.screenKeys.note();
    this.post(tag, { uid: payload.uid }, status);
  }

  private async screenDelete({ payload }: KeyCommand): Promise<void> {
    const screen = this.model.getScreenModel().screenList.find(({ id }) => id === payload?.uid);
    if (!screen) return;
    if (screen.isBusy) this.appLogger('info', `屏幕阻塞${screen.id}`);
    if (canDeleteNow(screen)) await this.onDeleteTopScreen([screen]);
    else this.notify(screen.isBusy || screen.state ? 'device-is-busy' : 'screen-delete-not-allowed');
  }

  /**
   * Has the page ask about all screens that the desk has certainly shown, and the placeholders, which no other console
   * makes.
   */
  private screenDeleteMuti(): void {
    const { screenList } = this.model.getScreenModel();
    const told = this.model.getListsAtKey('screens');
    if (screenList.some(({ isBusy }) => isBusy)) this.notify('device-is-busy');
    else {
      const isMeant = ({ id, isPlaceholder }: DeletableScreen) =>
        isPlaceholder || told.every((guids) => guids.includes(id));
      const guids = screenList.filter((screen) => canDeleteNow(screen) && isMeant(screen)).map(({ id }) => id);
      this.post(Code.screenDeleteMuti, { guids });
    }
  }

  private async onDeleteTopScreen(wanted: readonly DeletableScreen[]): Promise<void> {
    const screens = wanted.filter((screen) => canDeleteNow(screen) && !this.leaving.has(screen.id));
    for (const { id } of screens) this.leaving.add(id);
    const failure = await removeScreens(
      {
        deleteNormalScreen: (body) => this.request('POST vexhub/screen/normal-delete', body, '删除普通屏幕异常：'),
        deleteSuperScreen: (body) => this.request('POST vexhub/screen/super-delete', body, '删除超级屏屏幕异常：'),
        forget: (guids) => this.post(Code.screenDelete, { guids }),
      },
      screens,
    );
    for (const { id } of screens) this.leaving.delete(id);
    if (!failure) return;
    const { screenListModel } = this.model.getEditorModel();
    const names = screenListModel.flatMap(({ guid, name }) => (screens.some(({ id }) => id === guid) ? name : []));
    const subject = { actionId: 'command-screen-delete', name: names.join(', ') } as const;
    this.model.postToPage({ type: WorkerMessageType.KeyFailed, payload: failure, subject });
  }

  /** Sends a deletion. If no answer came, the copies of the page's lists tell whether the screens are gone. */
  private async request(
    name: 'POST vexhub/screen/normal-delete' | 'POST vexhub/screen/super-delete',
    body: { guidList: string[] },
    complaint: string,
  ): Promise<Failure | undefined> {
    const areGone = () => !this.model.getScreenModel().screenList.some(({ id }) => body.guidList.includes(id));
    const awaitReport = async () => {
      await pause(REPORT_LIMIT_MS);
      return areGone() ? undefined : failedReply();
    };
    const failure = await confirmChange(this.webFetch.send(name, { body }), awaitReport, areGone);
    if (failure) this.appLogger('error', `${complaint}${JSON.stringify(failure)}`);
    return failure;
  }

  private notify(data: MessageId): void {
    this.post(Code.screenDelete, { type: 'message', data });
  }

  private post(tag: Code, extra: object, isMiniAndInProject?: DeviceStatus): void {
    this.model.postToPage({ type: PageMessageKind.screen, payload: { tag, data: { extra, isMiniAndInProject } } });
  }
}
