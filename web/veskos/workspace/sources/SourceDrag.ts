import type { Point, Size } from '../../../common/geometry/shapes';
import { getSourceLayerSize } from '../../device/geometry/sourceLayerSize';
import { isPictureSourceType } from '../../device/sources/sourceKinds';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { LibrarySource } from '../../inputs/sources/librarySource';
import { nameLayer } from '../../layers/actions/layerRefs';
import { DragChecks } from '../../layers/drop/DragChecks';
import { dropSourceOnScreen, tellDropRefusal } from '../../layers/drop/dropSource';
import { type DropPlan, planDrop } from '../../layers/drop/planDrop';
import { readShownLayouts } from '../../layers/layouts/readShownLayouts';
import { canvasHostAtom, canvasScaleAtom, type DropTarget, dropPreviewAtom } from '../canvas/canvasHost';
import { isDropOvertaken, isOtherLayerThere } from './isDropOvertaken';
import { setDragBoxStyle } from './sourcePanelStore';

const FIXED_DRAG_BOX_SIZE: Size = { width: 60, height: 36 };
const BACKGROUND_TABS = [LayerSourceTabLabel.Bkg, LayerSourceTabLabel.LiveBKG];

/** Names the layer that a drop would give another source. */
const nameReplaced = (plan: DropPlan | undefined) =>
  plan?.change?.kind === 'source' ? nameLayer(plan.change.layer) : undefined;

/** One drag of a source, from its first move to its end. It shows all along what a drop would do. */
export class SourceDrag {
  private readonly checks = new DragChecks(() => this.show());
  private pointer: Point = { x: 0, y: 0 };
  private target?: DropTarget;
  private plan?: DropPlan;
  private replaced?: string;

  constructor(private readonly source: LibrarySource) {
    readShownLayouts();
  }

  move(pointer: Point): void {
    this.pointer = pointer;
    this.target = canvasHostAtom.get()?.findDropTarget(pointer);
    this.plan = this.target && planDrop(this.source, this.target);
    this.replaced = nameReplaced(this.plan);
    this.checks.follow(this.plan?.change);
    this.show();
  }

  /** Ends the drag with a drop. What was shown as refused stays refused, also when its reason has gone since. */
  drop(pointer: Point): void {
    if (pointer.x !== this.pointer.x || pointer.y !== this.pointer.y) this.move(pointer);
    const { target, reason } = this;
    const preview = dropPreviewAtom.get();
    this.end();
    if (!target) return;
    const there = canvasHostAtom.get()?.findDropTarget(pointer);
    if (isDropOvertaken(target, there) || !there) return;
    if (reason) {
      tellDropRefusal(reason, target);
      return;
    }
    const now = planDrop(this.source, there);
    if (now.change && isOtherLayerThere(this.replaced, nameReplaced(now))) return;
    // A slow device has nothing to show yet, so the place stays marked until it has answered or another drag begins.
    dropPreviewAtom.set(preview);
    void dropSourceOnScreen(this.source, there).finally(() => {
      if (dropPreviewAtom.get() === preview) dropPreviewAtom.set(undefined);
    });
  }

  end(): void {
    this.checks.follow(undefined);
    dropPreviewAtom.set(undefined);
    setDragBoxStyle(undefined);
  }

  private get reason(): string | undefined {
    return this.plan?.refusal ?? this.checks.refusal;
  }

  private show(): void {
    const { source, target, plan, reason } = this;
    const isAllowed = Boolean(target) && !reason;
    const window = plan?.window;
    dropPreviewAtom.set(target && window && { guid: target.guid, sceneType: target.sceneType, window, isAllowed });
    setDragBoxStyle({ ...this.pointer, ...this.measureBox(), name: source.name, source, isAllowed, reason });
  }

  /**
   * Gives the size of the box at the pointer. Where the layer will not lie at the pointer, a large box would only hide
   * its place. A background shows how much it will cover.
   */
  private measureBox(): Size {
    const { source, target, plan } = this;
    const isBackground = BACKGROUND_TABS.some((tab) => tab === source.sourceTab);
    if (target && isPictureSourceType(source.sourceType) && !isBackground) return FIXED_DRAG_BOX_SIZE;
    if (!target || !plan?.window) {
      const { layerW, layerH } = getSourceLayerSize(source);
      const scale = canvasScaleAtom.get();
      return { width: layerW * scale, height: layerH * scale };
    }
    const { x, y, width, height } = plan.window;
    const isAtPointer = x === Math.floor(target.point.x) && y === Math.floor(target.point.y);
    const isFullSize = isBackground || isAtPointer;
    return isFullSize ? { width: width * target.scale.x, height: height * target.scale.y } : FIXED_DRAG_BOX_SIZE;
  }
}
