import type { MouseEvent, PointerEvent, ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { create } from 'zustand';
import { beginDrag } from '../../../../kit/controls/smallControls';
import { hostListDrags } from '../../../../kit/gestures/trackListDrag';
import { useFormatMessage } from '../../../messages/lookup';
import { DeskDragKind, DeskUseType } from '../../../model/enums';
import type { LayerFunction } from '../attributes/useLayerFunctions';
import { bindFader, FUNCTION_TITLES, isLayerFunction, useFaderBindings } from './faderBindings';
import '../../../../kit/gestures/dragLabel.css';
import './functionSource.css';

/** The function that is dragged to a fader. */
export interface DraggedFunction {
  unique: LayerFunction;
}

interface DragBox {
  /** What is dragged, and where. Absent while nothing is. */
  held?: { unique: LayerFunction; x: number; y: number };
  /** The colour that tells whether the fader below takes the function. */
  borderColor?: string;
}

export const useFunctionDrag = create<DragBox>(() => ({}));

export function useFunctionName() {
  const formatMessage = useFormatMessage();
  return (key: LayerFunction) =>
    FUNCTION_TITLES[key]
      .map((title) => (title === 'X' || title === 'Y' ? title : formatMessage({ id: title })))
      .join(' · ');
}

const findFunction = ({ target }: PointerEvent | MouseEvent): LayerFunction | undefined => {
  const name = target instanceof Element ? target.closest<HTMLElement>('[data-field]')?.dataset.field : undefined;
  return isLayerFunction(name) ? name : undefined;
};

/** Lets the pointer drag fields onto the faders while these are being configured. Keys still change the fields. */
export function FunctionSource({ children, onLeave }: { children: ReactNode; onLeave?(): void }) {
  const isConfiguring = useFaderBindings(({ useType }) => useType === DeskUseType.configModel);

  function drag(event: PointerEvent): void {
    const unique = findFunction(event);
    if (!unique) return;
    beginDrag(
      event.nativeEvent,
      { type: DeskDragKind.Func, source: { unique } satisfies DraggedFunction },
      {
        onDragMove: ({ x, y }) => useFunctionDrag.setState({ held: { unique, x, y } }),
        onDragEnd: () => useFunctionDrag.setState({ held: undefined }),
      },
      { scrolls: 'vertical' },
    );
  }

  function bindSelected(event: MouseEvent): void {
    const unique = findFunction(event);
    const { selected } = useFaderBindings.getState();
    if (unique && selected !== undefined) bindFader(selected, unique);
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the fields in it are the controls
    // biome-ignore lint/a11y/useKeyWithClickEvents: keys belong to the fields
    <div
      ref={hostListDrags}
      className="function-source"
      data-configuring={isConfiguring}
      onPointerDown={isConfiguring ? drag : undefined}
      onClick={isConfiguring ? bindSelected : undefined}
      onBlur={onLeave}
    >
      {children}
      <FunctionDragBox />
    </div>
  );
}

/** Follows the pointer with the name of the function that is dragged. */
function FunctionDragBox() {
  const { held, borderColor } = useFunctionDrag();
  const nameFunction = useFunctionName();
  if (!held) return null;
  return createPortal(
    <div className="drag-label" style={{ left: held.x, top: held.y, borderColor }}>
      {nameFunction(held.unique)}
    </div>,
    document.body,
  );
}
