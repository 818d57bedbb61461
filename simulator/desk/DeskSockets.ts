import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import * as v from 'valibot';
import { type WebSocket, WebSocketServer } from 'ws';
import { refuse } from '../model/Refusal';
import type { SimulatedService } from '../SimulatedService';
import { DESK_PATH } from './deskPage';
import { type DeskView, KEY_AREAS } from './deskView';
import { SimulatedDesk } from './SimulatedDesk';

/** How long changes are gathered, to reach the page as one. */
const GATHER_MS = 15;

const ACTION = v.variant('kind', [
  v.object({ kind: v.literal('connect') }),
  v.object({ kind: v.literal('press'), area: v.picklist(KEY_AREAS), position: v.number() }),
  v.object({ kind: v.literal('hold'), area: v.picklist(KEY_AREAS), position: v.number() }),
  v.object({ kind: v.literal('turnKnob'), knob: v.number(), turn: v.number(), frameValue: v.optional(v.number()) }),
  v.object({ kind: v.literal('pushFader'), fader: v.number(), percent: v.number() }),
  v.object({ kind: v.literal('moveTbar'), percent: v.number() }),
]);
const ACTION_TEXT = v.pipe(v.string(), v.parseJson(), ACTION);

export type DeskAction = v.InferOutput<typeof ACTION>;

export interface DeskNews {
  view: DeskView;
  /** How many actions of this page had been carried out when the view was made. */
  actionCount: number;
  /** Why the last action did nothing. */
  failure?: string;
}

/** One WebSocket for each desk page, which keeps the moves of a lever in their order. */
export class DeskSockets {
  private readonly server = new WebSocketServer({ noServer: true, path: `${DESK_PATH}/ws` });

  /** The small desks that somebody has looked at, by serial number. */
  private readonly smallDesks = new Map<string, SimulatedDesk>();

  constructor(
    private readonly desk: SimulatedDesk,
    private readonly service: SimulatedService,
  ) {}

  /** A page without a serial number shows the service's own desk. */
  private findDesk(request: IncomingMessage): SimulatedDesk {
    const sn = new URL(request.url ?? '', 'ws://desk').searchParams.get('sn');
    if (!sn) return this.desk;
    const small = this.smallDesks.get(sn) ?? new SimulatedDesk(this.service, sn);
    this.smallDesks.set(sn, small);
    return small;
  }

  serves(request: IncomingMessage): boolean {
    return this.server.shouldHandle(request) === true;
  }

  /** Lets only the desk's own page in, since the keys change a show. Tools name no origin and are let in too. */
  accept(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    const { origin, host } = request.headers;
    if (origin !== undefined && origin.replace(/^https?:\/\//, '') !== host) socket.destroy();
    else {
      try {
        const desk = this.findDesk(request);
        this.server.handleUpgrade(request, socket, head, (page) => this.attend(page, desk));
      } catch {
        // The address names a small console that does not exist.
        socket.destroy();
      }
    }
  }

  stop(): void {
    for (const page of this.server.clients) page.terminate();
  }

  private attend(page: WebSocket, desk: SimulatedDesk): void {
    let actionCount = 0;
    let failure: string | undefined;
    let isGathering = false;

    const tell = () => {
      isGathering = false;
      try {
        page.send(JSON.stringify({ view: desk.read(), actionCount, failure } satisfies DeskNews));
      } catch {
        // A malformed record of a snapshot, which nothing has checked, must not end the simulator.
        page.terminate();
      }
    };
    const tellSoon = () => {
      if (!isGathering) setTimeout(tell, GATHER_MS);
      isGathering = true;
    };

    page.on('error', () => page.terminate());
    page.on('close', desk.watch(tellSoon));
    page.on('message', (text) => {
      actionCount++;
      failure = undefined;
      try {
        const action = v.safeParse(ACTION_TEXT, String(text));
        carryOut(desk, action.success ? action.output : refuse('this is no action of the desk'));
      } catch (error) {
        failure = (error as Error).message;
      }
      tellSoon();
    });
    tell();
  }
}

function carryOut(desk: SimulatedDesk, action: DeskAction): void {
  if (action.kind === 'connect') desk.connect();
  else if (action.kind === 'press') desk.press(action.area, action.position);
  else if (action.kind === 'hold') desk.hold(action.area, action.position);
  else if (action.kind === 'turnKnob') desk.turnKnob(action.knob, action.turn, action.frameValue);
  else if (action.kind === 'pushFader') desk.pushFader(action.fader, action.percent);
  else desk.moveTbar(action.percent);
}
