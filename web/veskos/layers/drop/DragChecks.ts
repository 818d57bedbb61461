import { getWindowCoveredOutputIds } from '../../device/geometry/outputGeometry';
import { withOutputsOf } from '../../device/screenRules/screenOutputs';
import { LayerSourceType } from '../../foundation/enums/source';
import { isPluginReady } from '../assess/context/askPlugin';
import { RESOURCE_OVER_TIPS_TIME } from '../assess/passesAssessment';
import { setErrMsgVisible } from '../resourceNotices';
import { assessDrop, describeLack } from './assessDrop';
import type { DropChange } from './planDrop';

const DRAG_CHECK_DEBOUNCE_MS = 150;

/**
 * The resource checks during one drag of a source. They ask whether the change under the pointer would fit, and only
 * the answer to the newest question counts. The device service is asked once the pointer rests, and a plug-in that
 * is ready at every step.
 */
export class DragChecks {
  /** Why the change under the pointer does not fit, once the device has said so. */
  refusal?: string;
  private question?: string;
  private timer?: ReturnType<typeof setTimeout>;
  private request?: AbortController;

  constructor(private readonly onAnswer: () => void) {}

  /**
   * Call this at every move of the pointer, with the change that a drop would make there. Without a change, and so at
   * the end of the drag, the check that is under way is given up.
   */
  follow(change: DropChange | undefined): void {
    const question = change && toQuestion(change);
    const isNew = question !== this.question;
    // A screen that is shown as a source needs resources that also depend on the exact place of the layer.
    const dependsOnPlace = change?.kind === 'create' && change.source.sourceType === LayerSourceType.PGM;
    if (!isNew && !dependsOnPlace) return;
    if (isNew) this.refusal = undefined;
    this.question = question;
    clearTimeout(this.timer);
    this.request?.abort();
    if (!change) return;
    if (isPluginReady(change.source.sn)) void this.ask(change);
    else this.timer = setTimeout(() => this.ask(change), DRAG_CHECK_DEBOUNCE_MS);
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

/**
 * Describes what a change needs. Changes with the same description need the same resources, so the device is asked only
 * once.
 */
function toQuestion(change: DropChange): string {
  const { screen, sceneType, kind } = change;
  const subject = kind === 'source' ? change.layer.layerId : describeCover(change);
  return `${screen.guid} ${sceneType} ${kind} ${subject}`;
}

const describeCover = ({ entry, screen, source }: DropChange & { kind: 'create' }) =>
  getWindowCoveredOutputIds(entry.window, withOutputsOf(source.sn, screen)).join();
