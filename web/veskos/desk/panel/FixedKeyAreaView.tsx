import { type PointerEvent, useEffect, useEffectEvent, useRef } from 'react';
import type { KeyArea, KeyButton } from '../../foundation/types/deskKeys';
import { DeskKey, onPanel } from './DeskKey';
import { followKeyPresses } from './followKeyPresses';
import { type DeskItem, dragItem } from './itemDrag';

interface FixedKeyAreaViewProps {
  data: KeyArea | undefined;
  disabled?: boolean;
  onKeyUp?(key: KeyButton): void;
  /** The item that is being dragged. Meanwhile no key of the area can be dragged. */
  dragSource?: DeskItem;
}

/** Splits the text of a key. The second part is the label that counts while numbers are entered. */
function splitText({ text }: KeyButton): Pick<KeyButton, 'title' | 'text'> {
  const [title = '', whileEntering = ''] = text.split('||');
  return { title, text: whileEntering };
}

/** The places of the keys that also enter numbers, and of CUT and TAKE below them. */
const GROUPS = [
  [0, 12],
  [12, 14],
] as const;

/**
 * The keys of the small console whose functions are fixed, within a `KeyPanelView`. Such a function can be dragged onto
 * another key, which then has it too.
 */
export function FixedKeyAreaView({ data, disabled = false, onKeyUp, dragSource }: FixedKeyAreaViewProps) {
  const areaRef = useRef<HTMLDivElement>(null);
  const findKey = (number: unknown) => data?.children.find(({ key }) => key === Number(number));
  const release = useEffectEvent((number: number) => {
    const key = findKey(number);
    if (key && !disabled) onKeyUp?.(key);
  });
  useEffect(
    () =>
      areaRef.current
        ? followKeyPresses(areaRef.current, { onDown: () => {}, onUp: (key) => release(key) })
        : undefined,
    [],
  );
  if (!data?.children.length) return null;

  function drag(event: PointerEvent): void {
    const button = event.target instanceof Element ? event.target.closest<HTMLElement>('[data-key]') : undefined;
    const key = findKey(button?.dataset.key);
    if (disabled || dragSource || key?.keyMode === undefined) return;
    const { keyMode, areaType } = key;
    const { title: name = '' } = splitText(key);
    dragItem(event, { id: keyMode, keyMode, name, areaType }, name);
  }
  return (
    <div
      ref={areaRef}
      className="key-area"
      style={{ left: onPanel(data.x), top: onPanel(data.y) }}
      onPointerDown={drag}
    >
      {GROUPS.map(([first, end]) => (
        <div key={first} role="toolbar">
          {data.children.slice(first, end).map((button) => (
            <DeskKey key={button.key} button={{ ...button, ...splitText(button), disabled }} />
          ))}
        </div>
      ))}
    </div>
  );
}
