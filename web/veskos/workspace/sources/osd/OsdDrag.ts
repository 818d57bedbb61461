import type { Point } from '../../../../common/geometry/shapes';
import { isEqual } from '../../../../common/isEqual';
import type { LibrarySource } from '../../../inputs/sources/librarySource';
import { dropOsd, type OsdDropPlan, planOsdDrop } from '../../../layers/osd/dropOsd';
import { canvasHostAtom, type DropTarget, dropPreviewAtom } from '../../canvas/canvasHost';
import { isDropOvertaken } from '../isDropOvertaken';
import { setDragBoxStyle } from '../sourcePanelStore';

const BOX_SIZE = { width: 60, height: 36 };

/** One drag of a text or a picture that is shown over a programme. */
export class OsdDrag {
  private pointer: Point = { x: 0, y: 0 };
  private target?: DropTarget;
  private plan?: OsdDropPlan;

  constructor(private readonly source: LibrarySource) {}

  move(pointer: Point): void {
    const { source } = this;
    this.pointer = pointer;
    this.target = canvasHostAtom.get()?.findDropTarget(pointer);
    this.plan = this.target && planOsdDrop(source, this.target);
    const { window, refusal: reason } = this.plan ?? {};
    const isAllowed = Boolean(this.target) && !reason;
    dropPreviewAtom.set(
      this.target && window && { guid: this.target.guid, sceneType: this.target.sceneType, window, isAllowed },
    );
    setDragBoxStyle({ ...pointer, ...BOX_SIZE, name: source.name, isAllowed, reason });
  }

  drop(pointer: Point): void {
    const marked = isEqual(pointer, this.pointer) ? this.target : undefined;
    this.move(pointer);
    const { target, source } = this;
    this.end();
    if (marked && isDropOvertaken(marked, target)) return;
    if (target) void dropOsd(source, target);
  }

  end(): void {
    dropPreviewAtom.set(undefined);
    setDragBoxStyle(undefined);
  }
}
