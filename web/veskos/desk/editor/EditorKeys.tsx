import { type CSSProperties, useEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { ConsoleType, DeskUseType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { KeyArea, KeyButton } from '../../foundation/types/deskKeys';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { FunctionItem } from '../areas/functionGroups';
import { MINI_FIXED_KEY_AREA } from '../keys/layouts';
import { FixedKeyAreaView } from '../panel/FixedKeyAreaView';
import { type DeskItem, dragSourceAtom, type ItemDrops } from '../panel/itemDrag';
import { KeyPanelView } from '../panel/KeyPanelView';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { AreaTools } from './AreaTools';
import { EditorControls } from './EditorControls';
import { canBind, initCustomData, isAreaCanDrag, onKeyDrop, onKeyPress } from './editorActions';
import { scrollAtEdges } from './scrollAtEdges';

/** Whether a dragged item is a function. Objects of a project are laid on keys by its habits, and not here. */
const isFunction = (item: DeskItem): item is FunctionItem => 'keyMode' in item;

const DROPS: ItemDrops<KeyButton> = {
  accepts: (item, key) => isFunction(item) && canBind(item, key),
  onDrop: (item, key) => isFunction(item) && onKeyDrop(item, key),
};

/**
 * Presses a key. What is being typed for the key before is taken first: the fields change to this key before the focus
 * has left them, and would lose it.
 */
function press(key: KeyButton): void {
  const { activeElement } = document;
  if (activeElement instanceof HTMLInputElement) activeElement.blur();
  onKeyPress(key);
}

/** The gap between areas that the small console needs for the choices of their types. */
const MINI_GAP = 20;

/** The desk of the open configuration, with what can be set of its areas. */
export function EditorKeys() {
  const formatMessage = useFormatMessage();
  const consoleType = useConsoleConfigStore((state) => state.consoleType) ?? ConsoleType.pc;
  const draftConfig = useStore(CustomConfigStore, (state) => state.draftConfig);
  const keyBoardData = useStore(CustomConfigStore, (state) => state.keyBoardData);
  const activeKey = useStore(CustomConfigStore, (state) => state.activeKey);
  const dragSource = useAtomValue(dragSourceAtom);
  const laidId = useRef<number>(undefined);
  useEffect(() => {
    // The keys are drawn anew in another language, because they name their functions.
    void formatMessage;
    const isOpened = laidId.current !== draftConfig?.configID;
    laidId.current = draftConfig?.configID;
    initCustomData(draftConfig, isOpened ? [] : CustomConfigStore.getState().keyBoardData);
  }, [draftConfig, formatMessage]);

  const panel = useRef<HTMLElement>(null);
  const isDragging = dragSource !== undefined;
  useEffect(() => (isDragging && panel.current ? scrollAtEdges(panel.current) : undefined), [isDragging]);

  // In a narrow window the key's properties open over it.
  useEffect(() => {
    if (activeKey) panel.current?.querySelector('[aria-pressed="true"]')?.scrollIntoView({ block: 'nearest' });
  }, [activeKey]);

  const isMini = consoleType === ConsoleType.orlanmini;
  const areas = keyBoardData.map((area) => ({
    ...area,
    y: isMini && area.areaType !== CommandCategory.custom ? area.y + (area.screenId - 1) * MINI_GAP : area.y,
    children: area.children.filter(({ isBar }) => !isBar),
  }));
  const isClosed = (area: KeyArea) => dragSource && isFunction(dragSource) && !isAreaCanDrag(dragSource, area);
  const [width, height] = [areas.map((area) => area.x + area.width), areas.map((area) => area.y + area.height)];
  return (
    <main ref={panel} className="editor-keys">
      <div style={{ '--width': Math.max(0, ...width), '--height': Math.max(0, ...height) } as CSSProperties}>
        <KeyPanelView
          keyList={areas.map((area) =>
            isClosed(area) ? { ...area, children: area.children.map((key) => ({ ...key, disabled: true })) } : area,
          )}
          useType={DeskUseType.configModel}
          selectedKey={activeKey && 'key' in activeKey ? activeKey.key : -1}
          onKeyDown={press}
          drops={DROPS}
        >
          {areas.map((area) => (
            <AreaTools key={area.screenId} area={area} isMini={isMini} />
          ))}
          {isMini ? (
            <FixedKeyAreaView data={MINI_FIXED_KEY_AREA} dragSource={dragSource} />
          ) : (
            <EditorControls consoleType={consoleType} />
          )}
        </KeyPanelView>
      </div>
    </main>
  );
}
