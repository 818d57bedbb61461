import { getWindowCoveredOutputIds } from '../../device/geometry/outputGeometry';
import { withOutputsOf } from '../../device/screenRules/screenOutputs';
import { LayerSourceType } from '../../foundation/enums/source';
import { RESOURCE_OVER_TIPS_TIME } from '../assess/passesAssessment';
import { setErrMsgVisible } from '../resourceNotices';
import { assessDrop, describeLack } from './assessDrop';
import type { DropChange } from './planDrop';

const DRAG_CHECK_DEBOUNCE_MS = 150;

/** The resource checks of one drag. Only the answer to the newest question counts. */
export class DragChecks {
  /** Why the change under the pointer does not fit, once the device has said so. */
  refusal?: string;
  private question?: string;
  private timer?: ReturnType<typeof setTimeout>;
  private request?: AbortController;

  constructor(private readonly onAnswer: () => void) {}

  /** At every move. Without a change, and so at the end of the drag, it gives up what is under way. */
  follow(change: DropChange | undefined): void {
    const question = change && toQuestion(change);
    const isNew = question !== this.question;
    // What a screen's picture needs depends on more than the outputs that it covers.
    const dependsOnPlace = change?.kind === 'create' && change.source.sourceType === LayerSourceType.PGM;
    if (!isNew && !dependsOnPlace) return;
    if (isNew) this.refusal = undefined;
    this.question = question;
    clearTimeout(this.timer);
    this.request?.abort();
    if (change) this.timer = setTimeout(() => this.ask(change), DRAG_CHECK_DEBOUNCE_MS);
  }

  private async ask(change: DropChange): Promise<void> {
    this.request = new AbortController();
    const { signal } = this.request;
    const lack = describeLack(await assessDrop(change, signal), change);
    if (signal.aborted) return;
    this.refusal = lack?.msg;
    const target = { guid: change.screen.guid, screenScene: change.sceneType };
    setErrMsgVisible(lack && { ...lack, closeTimeMs: RESOURCE_OVER_TIPS_TIME }, target);
    this.onAnswer();
  }
}

/** Changes with the same text need the same resources. */
function toQuestion(change: DropChange): string {
  const { screen, sceneType, kind } = change;
  const subject = kind === 'source' ? change.layer.layerId : describeCover(change);
  return `${screen.guid} ${sceneType} ${kind} ${subject}`;
}

const describeCover = ({ entry, screen, source }: DropChange & { kind: 'create' }) =>
  getWindowCoveredOutputIds(entry.window, withOutputsOf(source.sn, screen)).join();
