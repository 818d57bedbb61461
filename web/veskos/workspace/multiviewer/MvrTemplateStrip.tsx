/*
 * Shows the templates of a multiviewer as a scrolling row of thumbnails, where a click applies one
 * to the windows. Custom templates also carry a menu. Creating, editing, deleting and clearing all
 * pass through a single question state, which decides whether the editor or a confirmation is
 * open, so two dialogs cannot show at once. The row measures itself to decide whether it needs
 * arrows and which of them can be used.
 */
import { BrushCleaning, ChevronLeft, ChevronRight, EllipsisVertical, Plus } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import type { Size } from '../../../common/geometry/shapes';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { useProjectEnd } from '../../device/hooks/useProjectEnd';
import { getTemplateGrid } from '../../device/placement/templateCells';
import type { MessageId } from '../../foundation/messages/lookup';
import type { LayerTemplate } from '../../foundation/types/layerTemplate';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PopupMenu } from '../../foundation/ui/PopupMenu';
import { RetryAlert } from '../../foundation/ui/RetryAlert';
import { applyLayerLayoutTemplate } from '../../layers/layouts/applyLayerLayoutTemplate';
import { isGridLayout } from '../../layers/layouts/layoutDraft';
import { isCustomLayout, mvrTemplates } from '../../layers/layouts/layoutLibrary';
import { useLayouts } from '../../layers/layouts/useLayouts';
import { MvrTemplateDialog } from './MvrTemplateDialog';
import { MvrTemplateThumbnail } from './MvrTemplateThumbnail';

/** What can be done with a template. */
export enum TemplateMenuAction {
  /**
   * Also used for a new template, in which case the question carries no template.
   */
  edit = 0,
  delete = 1,
  clear = 2,
}

/** The distance from the end of the row at which its arrow goes. */
const SCROLL_TOLERANCE_PX = 2;
/**
 * One press of an arrow moves the row by this much. The browser stops at the end by itself.
 */
const SCROLL_STEP_PX = 90;

/**
 * The kind tells which fields exist: delete must name its template, edit may leave it out to start
 * a new one, and clear needs none because it takes all custom templates.
 */
type Question =
  | { kind: TemplateMenuAction.edit; template?: LayerTemplate }
  | { kind: TemplateMenuAction.delete; template: LayerTemplate }
  | { kind: TemplateMenuAction.clear };

interface MvrTemplateStripProps {
  screen: ScreenRecord;
  base: Size;
  /** Why no template can be applied now. */
  obstacleId: MessageId | undefined;
}

/** The templates of a multiviewer. A click puts its windows into the cells. */
export function MvrTemplateStrip({ screen, base, obstacleId }: MvrTemplateStripProps) {
  const formatMessage = useFormatMessage();
  const { sn } = screen;
  // Until the templates have loaded the list is empty, so the row renders without entries. A
  // failure shows the retry alert above it and does not hide templates that are there.
  const { templates = [], failure } = useLayouts(mvrTemplates, sn);
  const [question, ask] = useState<Question>();
  // The custom templates. Clear removes exactly these, and its button is disabled when there are
  // none.
  const own = templates.filter(isCustomLayout);
  const close = () => ask(undefined);
  // The device is named only while a question is open. With an empty list there is nothing to
  // close.
  useProjectEnd(question ? [sn] : [], close);

  // Custom templates are named by their number, the others by their grid: two rows and three
  // columns give "2×3".
  function nameOf(template: LayerTemplate): string {
    if (isCustomLayout(template)) {
      return formatMessage({ id: 'layer-layout-custom-name' }, { number: template.templateId });
    }
    const { row, column } = getTemplateGrid(template);
    return `${row}×${column}`;
  }

  return (
    <section className="mvr-templates" aria-label={formatMessage({ id: 'mvr-templates' })}>
      {failure && <RetryAlert title={describeRefusal(failure)} onRetry={() => void mvrTemplates.load(sn)} />}
      <ScrollingList count={templates.length}>
        {templates.map((template) => {
          // Serves as the label, and as the tooltip while nothing stands in the way; an obstacle
          // puts its reason there instead. The applied template is marked by identity, so
          // findApplied must return an object from this same list.
          const name = nameOf(template);
          return (
            <li key={`${template.templateIdObj.type} ${template.templateId}`} className="card-with-menu">
              <button
                type="button"
                className="apply"
                aria-label={formatMessage({ id: 'layer-layout-apply' }, { name })}
                aria-current={template === mvrTemplates.findApplied(sn, screen)}
                disabled={Boolean(obstacleId)}
                title={obstacleId ? formatMessage({ id: obstacleId }) : name}
                onClick={() => void applyLayerLayoutTemplate(template)}
              >
                <MvrTemplateThumbnail template={template} base={base} />
              </button>
              {isCustomLayout(template) && <TemplateMenu name={name} template={template} ask={ask} />}
            </li>
          );
        })}
      </ScrollingList>
      <IconButton
        icon={Plus}
        label={formatMessage({ id: 'mvr-template-new' })}
        onClick={() => ask({ kind: TemplateMenuAction.edit })}
      />
      <IconButton
        icon={BrushCleaning}
        label={formatMessage({ id: 'mvr-template-clear' })}
        disabled={own.length === 0}
        onClick={() => ask({ kind: TemplateMenuAction.clear })}
      />
      {question?.kind === TemplateMenuAction.edit && (
        <MvrTemplateDialog sn={sn} template={question.template} onClose={close} />
      )}
      {question && question.kind !== TemplateMenuAction.edit && (
        <ActionDialog
          titleId="common-title-tips"
          okId="common-delete"
          isDangerous
          act={() =>
            mvrTemplates.remove({
              sn,
              templates: question.kind === TemplateMenuAction.delete ? [question.template] : own,
            })
          }
          onClose={close}
        >
          {question.kind === TemplateMenuAction.delete && <strong>{nameOf(question.template)}</strong>}
          <p>
            {formatMessage({
              id: question.kind === TemplateMenuAction.delete ? 'delete-pvw-modal-title' : 'clear-all-mvr-template',
            })}
          </p>
        </ActionDialog>
      )}
    </section>
  );
}

interface TemplateMenuProps {
  name: string;
  template: LayerTemplate;
  ask(question: Question): void;
}

/**
 * The strip renders this for custom templates only. The menu merely asks the question, and the
 * change itself waits for the dialog.
 */
function TemplateMenu({ name, template, ask }: TemplateMenuProps) {
  const formatMessage = useFormatMessage();
  const label = formatMessage({ id: 'source-library-more' }, { name });
  // Editing is offered for grid layouts alone, so another custom template has delete as its single
  // entry.
  const items = [
    ...(isGridLayout(template)
      ? [
          {
            key: TemplateMenuAction.edit,
            label: formatMessage({ id: 'common-action-edit' }),
            onClick: () => ask({ kind: TemplateMenuAction.edit, template }),
          },
        ]
      : []),
    {
      key: TemplateMenuAction.delete,
      label: formatMessage({ id: 'delete' }),
      onClick: () => ask({ kind: TemplateMenuAction.delete, template }),
    },
  ];
  return (
    <PopupMenu className="mvr-template-list-option-more" items={items}>
      <IconButton size="small" className="more" icon={EllipsisVertical} label={label} aria-haspopup="menu" />
    </PopupMenu>
  );
}

/** A row that scrolls between two arrows, which are there only when it is too long. */
function ScrollingList({ count, children }: { count: number; children: React.ReactNode }) {
  const formatMessage = useFormatMessage();
  const list = useRef<HTMLUListElement>(null);
  const [room, setRoom] = useState({ isTooLong: false, left: false, right: false });

  // Compares the full width of the content with the visible part. With a scrollWidth of 400, a
  // clientWidth of 300 and a scrollLeft of 99, 100 pixels are hidden: the row is too long, the
  // left arrow works, and the right one is disabled because the 1 pixel left is within the
  // tolerance.
  function measure(): void {
    // Before the list is mounted each value falls back to zero, which means no arrows.
    const { scrollWidth = 0, clientWidth = 0, scrollLeft = 0 } = list.current ?? {};
    const hidden = scrollWidth - clientWidth;
    const next = {
      isTooLong: hidden > SCROLL_TOLERANCE_PX,
      left: scrollLeft > SCROLL_TOLERANCE_PX,
      right: hidden - scrollLeft > SCROLL_TOLERANCE_PX,
    };
    // Scrolling calls this very often. Returning the old object when nothing has changed lets
    // React skip the render.
    setRoom((old) =>
      old.isTooLong === next.isTooLong && old.left === next.left && old.right === next.right ? old : next,
    );
  }

  // The arrows are checked again with the number of templates.
  useEffect(() => {
    // Measured at once and again in the next frame. After that the observer reports changes in the
    // size of the list's own box. A template more or less can leave that box as it was, which is
    // why the count is a dependency.
    measure();
    const frame = requestAnimationFrame(measure);
    const observer = new ResizeObserver(measure);
    if (list.current) observer.observe(list.current);
    // Cancelling the frame matters when the count changes or the row goes away before it has run.
    return () => {
      cancelAnimationFrame(frame);
      observer.disconnect();
    };
  }, [count]);

  // Gives false while the row fits, so neither arrow takes up space. In a long row both stay in
  // place, and the one at its end is disabled, not removed, which keeps the list from shifting.
  const toArrow = (side: 'left' | 'right') =>
    room.isTooLong && (
      <IconButton
        className="scroll-arrow"
        icon={side === 'left' ? ChevronLeft : ChevronRight}
        label={formatMessage({ id: side === 'left' ? 'mvr-templates-left' : 'mvr-templates-right' })}
        disabled={!room[side]}
        onClick={() =>
          list.current?.scrollBy({ left: side === 'left' ? -SCROLL_STEP_PX : SCROLL_STEP_PX, behavior: 'smooth' })
        }
      />
    );
  return (
    <>
      {toArrow('left')}
      <ul ref={list} onScroll={measure}>
        {children}
      </ul>
      {toArrow('right')}
    </>
  );
}
