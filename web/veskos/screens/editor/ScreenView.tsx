/*
 * Shows one screen as a section with a header, the output editor and, below it, the reason why it
 * cannot be edited. Everything is looked up in the store by guid, so the parent passes only ids
 * and view flags. A press in the section makes the screen the current one.
 */
import { commitTyping } from '../../../kit/controls/commitTyping';
import { joinClasses } from '../../../kit/controls/joinClasses';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { formatSize } from '../../foundation/utils/formatTiming';
import { ScreenMarks } from '../air/ScreenMarks';
import { findEditObstacle } from '../mosaic/findEditObstacle';
import { useScreenStore } from '../stores/screenStore';
import { OutputRectEditor } from './OutputRectEditor';
import { activateScreenView } from './outputSelection';
import { SpliceTabs } from './SpliceTabs';
import { useEditFacts } from './useEditFacts';

interface ScreenViewProps {
  guid: string;
  domId: string;
  isPanning: boolean;
  single: boolean;
}

/** One screen: its name, its size, what keeps it from being changed, and its outputs. */
export function ScreenView({ guid, domId, ...editorProps }: ScreenViewProps) {
  const formatMessage = useFormatMessage();
  const screen = useScreenStore((state) => findScreenByGuid(guid, state.allScreen));
  const isActive = useScreenStore((state) => state.selectedId === guid);
  // The presence of the key counts, not its value: a draft under this guid shows the screen as
  // busy.
  const isSending = useScreenStore((state) => guid in state.mosaicDrafts);
  useEditFacts();
  // Stands after the hooks, which React needs in the same order at each render, even when the guid
  // finds no screen.
  if (!screen) return null;

  /** Chooses the screen. What was typed for the one before is saved first, as its fields go with the choice. */
  function activate(): void {
    commitTyping();
    activateScreenView(guid);
  }

  // One text does two jobs: it makes the editor read-only and is shown below it. Undefined leaves
  // the outputs editable.
  const obstacle = findEditObstacle(screen);
  const { window, outputs } = screen.mosaic;
  // The press bubbles up from the header and the surface. The delete button of an output stops it,
  // but exists only on a selected output.
  return (
    <section
      id={domId}
      className={joinClasses('screen-wrap-hairtail', isActive ? 'screen-wrap-actived' : undefined)}
      aria-label={screen.name}
      aria-busy={isSending}
      onPointerDown={activate}
    >
      <header>
        <h2 title={screen.name}>{screen.name}</h2>
        {outputs.length > 0 && !screen.isSuperScreen && <span>{formatSize(window)}</span>}
        <ScreenMarks screen={screen} />
        <SpliceTabs screen={screen} />
        {isSending && <span className="sending">{formatMessage({ id: 'output-editor-sending' })}</span>}
      </header>
      <OutputRectEditor screen={screen} obstacle={obstacle} {...editorProps} />
      {obstacle && (
        <p className="edit-obstacle" role="status">
          {obstacle}
        </p>
      )}
    </section>
  );
}
