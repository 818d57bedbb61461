import {
  type CSSProperties,
  type ReactNode,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
} from 'react';
import { DeskUseType } from '../../foundation/enums/deskConfig';
import type { KeyArea, KeyButton } from '../../foundation/types/deskKeys';
import { CONSOLE_CONSTANTS } from '../constants';
import { DeskKey, onPanel } from './DeskKey';
import { followKeyPresses } from './followKeyPresses';
import { type ItemDrops, ItemDropTarget } from './itemDrag';
import './keyPanel.css';

export interface KeyPanelViewProps {
  /** The areas with their keys. Their places are in pixels of the panel, which is drawn as large as it fits. */
  keyList: readonly KeyArea[];
  /** One of the five skins, from 1. */
  skin?: number;
  useType: DeskUseType;
  /** The height of the panel in pixels. Without it the panel fills its place. */
  height?: number;
  onKeyDown?(key: KeyButton): void;
  /** Is called once after each `onKeyDown`, with the same key. */
  onKeyUp?(key: KeyButton): void;
  refInstance?: Ref<HTMLDivElement>;
  /** The rules for items that are dragged onto the keys. */
  drops?: ItemDrops<KeyButton>;
  /** The number of the key whose settings are shown, or -1. Without it no key can be selected. */
  selectedKey?: number;
  /** Why the keys are dark. None of them can be pressed then. */
  darkness?: string;
  /** What stands on the panel beside the keys, placed with `onPanel`. */
  children?: ReactNode;
}

/** The keys of a desk, as all pages draw them. */
export function KeyPanelView({
  keyList,
  skin = 1,
  useType,
  height,
  darkness,
  children,
  drops,
  selectedKey,
  ...listeners
}: KeyPanelViewProps) {
  const panelRef = useRef<HTMLDivElement>(null);
  useImperativeHandle<HTMLDivElement | null, HTMLDivElement | null>(listeners.refInstance, () => panelRef.current);
  usePresses(panelRef, keyList, { ...listeners, useType }, darkness === undefined);

  const { left, top, width, height: panelHeight } = measure(keyList);
  const isSelected = ({ key }: KeyButton) => (selectedKey === undefined ? undefined : key === selectedKey);
  const unit = height === undefined ? `min(100cqw / ${width}, 100cqh / ${panelHeight})` : `${height / panelHeight}px`;
  return (
    <div className="key-panel" style={{ height }} data-skin={skin} data-scrolled={useType === DeskUseType.configModel}>
      <div
        ref={panelRef}
        className="stage"
        inert={darkness !== undefined}
        style={
          {
            '--panel-px': `max(${unit}, var(--least-panel-px, 0px))`,
            width: onPanel(width),
            height: onPanel(panelHeight),
          } as CSSProperties
        }
      >
        {keyList.map((area) => (
          <div
            key={area.screenId}
            className="key-area"
            role="toolbar"
            aria-label={area.children.find(({ isBar }) => isBar)?.text}
            style={{ left: onPanel(area.x - left), top: onPanel(area.y - top) }}
          >
            {area.children.map((button) =>
              drops && !button.isBar ? (
                <ItemDropTarget key={button.key} target={button} {...drops}>
                  {(isWelcoming) => (
                    <DeskKey button={button} isWelcoming={isWelcoming} isSelected={isSelected(button)} />
                  )}
                </ItemDropTarget>
              ) : (
                <DeskKey key={button.key} button={button} isSelected={isSelected(button)} />
              ),
            )}
          </div>
        ))}
        {children}
      </div>
      {darkness && (
        <p className="darkness" role="alert">
          {darkness}
        </p>
      )}
    </div>
  );
}

function usePresses(
  panelRef: React.RefObject<HTMLElement | null>,
  keyList: readonly KeyArea[],
  { onKeyDown, onKeyUp, useType }: Pick<KeyPanelViewProps, 'onKeyDown' | 'onKeyUp' | 'useType'>,
  isLive: boolean,
): void {
  /**
   * The keys that are held, as they were at the press. The panel may show something else on them by the time they come
   * up.
   */
  const pressed = useRef(new Map<number, KeyButton>());
  const press = useEffectEvent((number: number) => {
    const button = keyList.flatMap(({ children }) => children).find(({ key }) => key === number);
    if (!button) return;
    pressed.current.set(number, button);
    onKeyDown?.(button);
  });
  const release = useEffectEvent((number: number) => {
    const button = pressed.current.get(number);
    pressed.current.delete(number);
    if (button) onKeyUp?.(button);
  });
  const areScrolled = useType === DeskUseType.configModel;
  useEffect(
    () =>
      panelRef.current && isLive
        ? followKeyPresses(panelRef.current, { onDown: (key) => press(key), onUp: (key) => release(key), areScrolled })
        : undefined,
    [panelRef, isLive, areScrolled],
  );
}

const lengthOf = (length: string | undefined) => Number.parseFloat(length ?? '') || CONSOLE_CONSTANTS.KEY_SIZE;

/** Gives the rectangle around all keys. Title bars may stand above their area. */
function measure(keyList: readonly KeyArea[]) {
  const edges = keyList.flatMap((area) =>
    area.children.map(({ x, y, width, height }) => ({
      left: area.x + x,
      top: area.y + y,
      right: area.x + x + lengthOf(width),
      bottom: area.y + y + lengthOf(height),
    })),
  );
  const [left, top] = [Math.min(0, ...edges.map((key) => key.left)), Math.min(0, ...edges.map((key) => key.top))];
  const [right, bottom] = [
    Math.max(1, ...edges.map((key) => key.right)),
    Math.max(1, ...edges.map((key) => key.bottom)),
  ];
  return { left, top, width: right - left, height: bottom - top };
}
