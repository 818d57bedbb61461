import { isEqual } from '../../../common/isEqual';
import { isRecord } from '../../../common/isRecord';
import { rateLimit } from '../../../common/rateLimit';
import type { BindFieldAttr } from '../../../kit/form/section';
import { isTaken } from '../../api/changes/confirmChange';
import { isSuccess } from '../../api/client/serviceReply';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import type { Body } from '../../api/contract/index';
import { Retry } from '../../device/core/Retry';
import type { SetBindsPayload } from '../../device/settings/deskControls';
import { MidiCommand as MidiCommandCode } from '../../foundation/enums/commands';
import { ControlKind } from '../../foundation/enums/desk';
import type { MidiBindAttribute } from '../../foundation/types/deskConfig';
import type { BizDataModel } from '../../worker/businessModel';
import { CommandBase } from '../../worker/commandBase';
import type { WebWorkerFetch } from '../../worker/httpClient';
import { PageMessageKind, type TimedMove, WorkerCustomTag } from '../../worker/protocol';
import { LayerBorderAttrKey, LayerMaskAttrKey } from '../binding/attributeKeys';
import { chooseControls } from './chooseControls';
import { FaderMotors } from './FaderMotors';
import { applyKnobPushValue, type BarPosition, type MidiControlReport, toBarPosition } from './knobValues';
import { relateAttributes } from './relatedAttributes';

/** How often moved values are sent to the page at most. It draws each of them, so more would be lost on it. */
const POST_INTERVAL_MS = 30;
/** For so long after a control was moved, the page's value for it may be older than the worker's own. */
const PAGE_LAG_MS = 300;

/** The faders of these values go down when they are unbound. */
const BORDER_MASK_BAR_KEYS: readonly string[] = [
  ...Object.values(LayerBorderAttrKey),
  ...Object.values(LayerMaskAttrKey),
];

/** Binds the values of the panel in view to the desk's knobs and faders, and works out what their movements mean. */
export class MidiCommand extends CommandBase {
  private offer: SetBindsPayload = { binds: [], preConditions: [], type: undefined, attrs: [] };
  /** The binding that was asked for last. Nothing when the desk may have another one. */
  private asked: readonly MidiBindAttribute[] | undefined;
  private bound: readonly MidiBindAttribute[] = [];
  private isBinding = false;
  private readonly retry = new Retry();
  private readonly attributes = new Map<string, BindFieldAttr>();
  private readonly movedAt = new Map<string, number>();
  private readonly unposted = new Set<string>();
  private readonly postSoon = rateLimit(() => this.postMoves(), POST_INTERVAL_MS);
  private readonly motors = new FaderMotors({
    findPosition: (unique) => {
      const attribute = this.attributes.get(unique);
      return attribute && toBarPosition(attribute);
    },
    tell: (positions) => {
      if (this.model.getRuntime() === 'pc') this.post(WorkerCustomTag.pushProgressValue, positions);
    },
    send: (positions) => this.sendBarValue(positions),
  });

  constructor(model: BizDataModel, webFetch: WebWorkerFetch) {
    super('MidiCommand', model, webFetch);
    this.commandEvents = {
      [MidiCommandCode.setBinds]: ({ payload }) => this.setBinds(payload as unknown as SetBindsPayload),
    };
  }

  /** Takes the values that the page offers for knobs and faders. While the desk is unknown they are only remembered. */
  setBinds(offer: SetBindsPayload): Promise<void> {
    this.offer = offer;
    if (offer.isAnew) this.asked = undefined;
    return this.bind();
  }

  /** Binds anew after the desk has come, has gone, or has got another configuration. */
  async setBindPC(): Promise<void> {
    const { model } = this;
    if (!model.getIsVirtualConsoleReady()) {
      if (model.getPreIsVirtualConsoleReady()) this.post(WorkerCustomTag.binding, []);
      return;
    }
    // A desk or service that has started anew has forgotten its binding.
    this.asked = undefined;
    await this.bind();
    this.post(WorkerCustomTag.binding, this.bound);
    this.post(WorkerCustomTag.pushProgressValue, this.motors.getPositions());
  }

  handleMidiCommand(report: unknown): void {
    if (!isMovement(report)) return;
    const { unique, type } = report;
    const attribute = this.attributes.get(unique);
    if (!attribute) return;
    const moved = applyKnobPushValue(report, attribute);
    this.attributes.set(unique, moved);
    this.movedAt.set(unique, performance.now());
    for (const { unique: other, ...change } of relateAttributes(moved, this.attributes)) {
      const related = this.attributes.get(other);
      if (related) this.attributes.set(other, withinMax({ ...related, ...change }));
    }
    if (type === ControlKind.pushRod) this.motors.noteMove({ unique, value: Math.round(report.value) });
    else this.motors.driveSoon();
    this.unposted.add(unique);
    this.postSoon();
  }

  /** A key that is pressed after a movement must find its value on the page. */
  postMoves(): void {
    for (const unique of this.unposted) {
      const attribute = this.attributes.get(unique);
      if (!attribute) continue;
      const { id, value } = attribute;
      const fieldsAttrs = [...this.attributes.values()];
      const movedAtMs = Date.now() - performance.now() + (this.movedAt.get(unique) ?? 0);
      const move: TimedMove = { id, realValue: { unique, value }, fieldsAttrs, movedAtMs };
      this.post(WorkerCustomTag.midiValue, move);
    }
    this.unposted.clear();
  }

  stop(): void {
    this.retry.reset();
    this.postSoon.cancel();
    this.motors.stop();
  }

  /** One binding is asked for at a time, since the desk keeps the one that arrives last. */
  private async bind(): Promise<void> {
    if (!this.model.getIsSupportBind()) return;
    // The desk may take long to answer, and until then its old binding moves what is selected now.
    if (this.isBinding) return this.takeAttributes();
    this.isBinding = true;
    try {
      for (let wanted = this.choose(); !this.offer.isHeld && !isEqual(wanted, this.asked); wanted = this.choose()) {
        // After a refusal only another wish, which may have come meanwhile, is worth asking for at once.
        if (!(await this.ask(wanted)) && isEqual(this.choose(), wanted)) return this.retry.later(() => this.bind());
      }
      this.retry.reset();
    } finally {
      this.isBinding = false;
    }
    if (this.offer.isHeld) this.letGo();
    else this.takeAttributes();
  }

  /**
   * Gives up the binding, because somebody else binds the controls now. The page hears of it once nothing of this
   * binding is under way any more.
   */
  private letGo(): void {
    this.asked = undefined;
    this.bound = [];
    this.attributes.clear();
    this.motors.bind([]);
    this.post(WorkerCustomTag.binding, this.bound);
  }

  private choose = () => chooseControls(this.offer, this.model.getActiveConfigMidiInfo());

  private async ask(wanted: readonly MidiBindAttribute[]): Promise<boolean> {
    const kept = wanted.filter(({ type }) => type === ControlKind.pushRod).map(({ unique }) => unique);
    await this.motors.reset(BORDER_MASK_BAR_KEYS.filter((unique) => !kept.includes(unique)));
    this.asked = wanted;
    this.appLogger('info', `绑定入参：${JSON.stringify(wanted)}`);
    const body = { attributes: [...wanted] } as Body<'POST vexhub/video-station/midi/binding'>;
    const reply = await this.webFetch.send('POST vexhub/video-station/midi/binding', { body, headers: OWN_DESK });
    this.appLogger('info', `绑定响应结果：${JSON.stringify(reply)}`);
    const isBound = isSuccess(reply);
    if (!isBound) this.asked = undefined;
    this.bound = isBound ? (reply.data.attributes ?? []).filter(isKnobOrFader) : [];
    this.takeAttributes();
    this.motors.bind(this.bound);
    if (this.model.getIsControlRuntime() || this.model.getIsVirtualConsoleReady()) {
      this.post(WorkerCustomTag.binding, this.bound);
    }
    return isBound;
  }

  /** Takes the page's values, except those that a hand moves now. */
  private takeAttributes(): void {
    // The last movement may be of a layer that is selected no more.
    this.postMoves();
    const now = performance.now();
    const before = new Map(this.attributes);
    this.attributes.clear();
    for (const attribute of this.offer.attrs) {
      const { unique } = attribute;
      const own = before.get(unique);
      const isMoving = now - (this.movedAt.get(unique) ?? -Infinity) < PAGE_LAG_MS;
      const isOwn = own && isMoving && isEqual(own.id, attribute.id);
      this.attributes.set(unique, isOwn ? { ...attribute, value: own.value, children: own.children } : attribute);
    }
    this.motors.driveSoon();
  }

  /** Gives false when the desk has not taken the positions. The client logs that. */
  private sendBarValue(positions: readonly BarPosition[]): Promise<boolean> {
    const request = { body: [...positions], headers: OWN_DESK };
    return isTaken(this.webFetch.send('PUT vexhub/video-station/midi/bar-position', request));
  }

  private post(tag: WorkerCustomTag, extra: unknown): void {
    this.model.postToPage({ type: PageMessageKind.custom, payload: { tag, data: { extra } } });
  }
}

const isKnobOrFader = ({ type }: MidiBindAttribute) => type === ControlKind.knob || type === ControlKind.pushRod;

const isMovement = (report: unknown): report is MidiControlReport =>
  isRecord(report) && typeof report.unique === 'string' && Number.isFinite(report.value);

const withinMax = (attribute: BindFieldAttr) => ({ ...attribute, value: Math.min(attribute.value, attribute.max) });
