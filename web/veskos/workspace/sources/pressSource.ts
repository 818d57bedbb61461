import type { Point } from '../../../common/geometry/shapes';
import { pressTile, type TileDrag } from '../../../kit/gestures/pressTile';
import { takePress } from '../../../kit/gestures/trackListDrag';
import { toast } from '../../../kit/toast/toast';
import { isScreenSource } from '../../device/sources/sourceKinds';
import { LayerSourceType } from '../../foundation/enums/source';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import type { LibrarySource } from '../../inputs/sources/librarySource';
import { isEditingLiveBkg } from '../../layers/liveBkg/liveBkgEditStore';
import { isOsdSource } from '../../layers/osd/dropOsd';
import { LiveBkgDrag, nameDraggedKind } from './liveBkg/LiveBkgDrag';
import { OsdDrag } from './osd/OsdDrag';
import { SourceDrag } from './SourceDrag';

const DRAG_BROKE_OFF = '[inputSource] a step of a drag broke off';

export const pressSource = (press: PointerEvent, source: LibrarySource) => pressTile(press, dragSource(source));

/**
 * Drags a source. What that does depends on the editor that is open. If another one opens during the drag, it begins
 * anew there with the next move. A drop without one was not meant for that editor, and does nothing.
 */
export function dragSource(source: LibrarySource): TileDrag {
  let drag: TileDrag | undefined;
  let isLiveBkg: boolean | undefined;
  const isOvertaken = () => drag !== undefined && isLiveBkg !== isEditingLiveBkg();
  function follow(): TileDrag {
    if (drag && !isOvertaken()) return drag;
    drag?.end();
    isLiveBkg = isEditingLiveBkg();
    if (isLiveBkg) drag = new LiveBkgDrag(source);
    else drag = isOsdSource(source) ? new OsdDrag(source) : new SourceDrag(source);
    return drag;
  }
  function attempt(step: 'move' | 'drop', pointer: Point): void {
    try {
      follow()[step](pointer);
    } catch (error) {
      for (const text of describeFailure(source, step)) logger.error(text, error);
      if (step === 'drop') drag?.end();
    }
  }
  return {
    move: (pointer) => attempt('move', pointer),
    drop(pointer) {
      if (!isOvertaken()) {
        attempt('drop', pointer);
        return;
      }
      drag?.end();
      toast.warning(formatMessage({ id: 'source-drop-overtaken' }));
    },
    end: () => drag?.end(),
  };
}

/**
 * Describes for the log how a step of a drag has failed. Only the log tells of it: after a failed move the drag goes
 * on, and a failed drop leaves nothing behind.
 */
function describeFailure(source: LibrarySource, step: 'move' | 'drop'): string[] {
  if (isOsdSource(source)) return [step === 'move' ? '文字 OSD 预设拖拽过程异常' : 'onTextOsdDragEnd...'];
  if (!isEditingLiveBkg()) {
    const kind = isScreenSource(source.sourceType)
      ? 'PGM 输出'
      : source.sourceType === LayerSourceType.liveBKG && 'LiveBKG ';
    return [step === 'drop' && kind ? `[inputSource] ${kind}拖拽结束处理失败` : DRAG_BROKE_OFF];
  }
  const kind = nameDraggedKind(source);
  if (!kind) return [DRAG_BROKE_OFF];
  if (step === 'move') return [`[liveBKG] ${kind}拖拽中处理失败`];
  return [`LiveBKG 编辑模式下${kind}拖拽结束处理失败`, `[liveBKG] ${kind}拖拽结束处理失败`];
}

/** How long the mouse has to rest on a live background before it can be dragged. */
const LONG_PRESS_DRAG_DELAY = 300;

/** Follows a press on a card whose name and marks are worked on too. The mouse drags such a card only after a while. */
export function pressAndHoldSource(press: PointerEvent, source: LibrarySource): void {
  if (press.pointerType === 'touch') {
    pressSource(press, source);
    return;
  }
  const ending = new AbortController();
  const timer = setTimeout(() => {
    ending.abort();
    pressSource(press, source);
  }, LONG_PRESS_DRAG_DELAY);
  const cancel = () => {
    clearTimeout(timer);
    ending.abort();
  };
  // The press has to be cancelled when the list closes before the time is over.
  takePress(cancel);
  window.addEventListener('pointerup', cancel, { signal: ending.signal, capture: true });
  window.addEventListener('blur', cancel, { signal: ending.signal });
}

/**
 * Follows a press on a tile that cannot be used now. A click or a drag tells why, but not a finger that scrolls the
 * list.
 */
export function pressBarredTile(press: PointerEvent, obstacle: string): void {
  let isTold = false;
  function tell(): void {
    if (!isTold) toast.warning(obstacle);
    isTold = true;
  }
  pressTile(press, { move: tell, drop: tell, end() {} }, tell);
}
