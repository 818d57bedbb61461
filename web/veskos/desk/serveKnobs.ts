import { boundControls, connectDeskControls, controlMoves } from '../device/settings/deskControls';
import { ConsoleModelTag } from '../foundation/enums/messages';
import type { MidiBindAttribute } from '../foundation/types/deskConfig';
import { readInputTime } from '../foundation/utils/readInputTime';
import { stopAll } from '../foundation/utils/stopAll';
import { toPageTime } from '../foundation/utils/toPageTime';
import { useEditorStore } from '../layers/layerEditorStore';
import type { ConsoleWorkerBridge } from '../worker/ConsoleWorkerBridge';
import { PageMessageKind, type TimedMove, WorkerCustomTag } from '../worker/protocol';
import { useBizModelStore } from './stores/bizModelStore';

/** Joins the panels to the command worker, which binds their values to the desk's knobs and faders. */
export function serveKnobs(bridge: ConsoleWorkerBridge): () => void {
  const store = (tag: ConsoleModelTag, data: unknown) => useBizModelStore.getState().setter({ tag, data });

  /** When a click last changed the editor, and with it perhaps which layers the controls move. */
  let clickedAtMs = 0;

  return stopAll(
    useEditorStore.subscribe(() => {
      clickedAtMs = readInputTime() ?? clickedAtMs;
    }),
    connectDeskControls((panel) => bridge.setBinding(panel)),
    bridge.listen((message) => {
      if (message.type !== PageMessageKind.custom) return;
      const { tag, data } = message.payload;
      if (tag === WorkerCustomTag.midiValue) {
        const move = data.extra as TimedMove;
        controlMoves.emit('move', { ...move, isBeforeClick: toPageTime(move.movedAtMs) < clickedAtMs });
      }
      if (tag === WorkerCustomTag.pushProgressValue) store(ConsoleModelTag.pushProgressValueTag, data.extra);
      if (tag !== WorkerCustomTag.binding) return;
      boundControls.setState({ list: data.extra as MidiBindAttribute[] });
      store(ConsoleModelTag.bindingTag, data.extra);
    }),
  );
}
