import type { Point, Size } from '../../../common/geometry/shapes';
import { getSourceLayerSize } from '../../device/geometry/sourceLayerSize';
import { isPictureSourceType } from '../../device/sources/sourceKinds';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { LibrarySource } from '../../inputs/sources/librarySource';
import { DragChecks } from '../../layers/drop/DragChecks';
import { dropSourceOnScreen } from '../../layers/drop/dropSource';
import { noteHeldCell } from '../../layers/drop/heldCell';
import { type DropPlan, planDrop } from '../../layers/drop/planDrop';
import { readShownLayouts } from '../../layers/layouts/readShownLayouts';
import { canvasScaleAtom, type DropTarget, dropPreviewAtom } from '../canvas/canvasHost';
import { CanvasDrag, FIXED_DRAG_BOX_SIZE } from './CanvasDrag';

const BACKGROUND_TABS = [LayerSourceTabLabel.Bkg, LayerSourceTabLabel.LiveBKG];

/** One drag of a source to a screen. */
export class SourceDrag extends CanvasDrag<DropPlan> {
  private readonly checks = new DragChecks(() => this.show());

  constructor(private readonly source: LibrarySource) {
    super(source.name, source);
    readShownLayouts();
  }

  override end(): void {
    this.checks.follow(undefined);
    noteHeldCell(undefined, undefined);
    super.end();
  }

  protected planDrop(target: DropTarget): DropPlan {
    return planDrop(this.source, target);
  }

  protected override follow(pointer: Point): void {
    super.follow(pointer);
    this.checks.follow(this.plan?.change);
    noteHeldCell(this.target, this.plan?.change);
  }

  protected override get refusal(): string | undefined {
    return this.plan?.refusal ?? this.checks.refusal;
  }

  protected carryOut(target: DropTarget, { window }: DropPlan): void {
    // A slow device has nothing to show yet, so the place stays marked until it has answered or another drag begins.
    const preview = window && { guid: target.guid, sceneType: target.sceneType, window, isAllowed: true };
    dropPreviewAtom.set(preview);
    void dropSourceOnScreen(this.source, target).finally(() => {
      if (dropPreviewAtom.get() === preview) dropPreviewAtom.set(undefined);
    });
  }

  /**
   * Gives the size of the box at the pointer. Where the layer will not lie at the pointer, a large box would only hide
   * its place. A background shows how much it will cover.
   */
  protected override measureBox(): Size {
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
