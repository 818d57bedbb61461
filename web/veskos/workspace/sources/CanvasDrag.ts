import type { Point, Rectangle, Size } from '../../../common/geometry/shapes';
import { isEqual } from '../../../common/isEqual';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { watchFields } from '../../foundation/stores/storeFields';
import { stopAll } from '../../foundation/utils/stopAll';
import type { LibrarySource } from '../../inputs/sources/librarySource';
import { tellDropRefusal } from '../../layers/drop/dropSource';
import { useEditorStore } from '../../layers/layerEditorStore';
import { transitionsAtom } from '../../scenes/switching/transitions';
import { canvasHostAtom, type DropTarget, dropPreviewAtom } from '../canvas/canvasHost';
import { isDropOvertaken } from './isDropOvertaken';
import { setDragBoxStyle } from './sourcePanelStore';

/** What a drop would do at a place. */
export interface DropOutlook {
  window?: Rectangle;
  refusal?: string;
  /** Whether the drop would do nothing, though there is no reason that the operator could be told. */
  isIdle?: boolean;
}

export const FIXED_DRAG_BOX_SIZE: Size = { width: 60, height: 36 };

/** One drag to the canvas, from its first move to its end. It shows all along what a drop would do. */
export abstract class CanvasDrag<Plan extends DropOutlook = DropOutlook> {
  protected target?: DropTarget;
  protected plan?: Plan;
  private pointer: Point = { x: 0, y: 0 };
  private stopWatching?: () => void;

  /** `pictured` is the source whose picture the box at the pointer shows. */
  constructor(
    private readonly name: string,
    private readonly pictured?: LibrarySource,
  ) {}

  protected abstract planDrop(target: DropTarget): Plan;

  /** Carries out a drop. The operator saw what was marked. */
  protected abstract carryOut(target: DropTarget, marked: Plan): void;

  protected get refusal(): string | undefined {
    return this.plan?.refusal;
  }

  protected measureBox(): Size {
    return FIXED_DRAG_BOX_SIZE;
  }

  move(pointer: Point): void {
    this.stopWatching ??= this.watchLayers();
    this.follow(pointer);
    this.show();
  }

  /** Follows what a switch or another console brings under the resting pointer. The drop is then meant for that. */
  private watchLayers(): () => void {
    const renew = () => this.move(this.pointer);
    // A window that fades has no layers to drop on.
    return stopAll(watchFields(useEditorStore, ['layerList'], renew), transitionsAtom.subscribe(renew));
  }

  /** Ends the drag with a drop, which is meant for the screen that was marked and for no other. */
  drop(pointer: Point): void {
    if (!isEqual(pointer, this.pointer)) this.move(pointer);
    const { target, plan, refusal } = this;
    this.end();
    const canvas = canvasHostAtom.get();
    if (!target || !plan || !canvas) return;
    // The next keys are meant for what was dropped.
    canvas.focus();
    const there = canvas.findDropTarget(pointer);
    if (isDropOvertaken(target, there) || !there) return;
    // What was shown as refused does not go on air because its reason has gone under the resting pointer.
    const isStillRefused = refusal !== plan.refusal || there.sceneType === RegionFlag.PGM;
    if (refusal && isStillRefused && !this.planDrop(there).refusal) tellDropRefusal(refusal, there);
    else this.carryOut(there, plan);
  }

  end(): void {
    this.stopWatching?.();
    this.stopWatching = undefined;
    dropPreviewAtom.set(undefined);
    setDragBoxStyle(undefined);
  }

  protected follow(pointer: Point): void {
    this.pointer = pointer;
    this.target = canvasHostAtom.get()?.findDropTarget(pointer);
    this.plan = this.target && this.planDrop(this.target);
  }

  protected show(): void {
    const { target, plan, refusal: reason, name, pictured: source } = this;
    const isAllowed = plan !== undefined && !plan.isIdle && !reason;
    const window = plan?.window;
    dropPreviewAtom.set(target && window && { guid: target.guid, sceneType: target.sceneType, window, isAllowed });
    setDragBoxStyle({ ...this.pointer, ...this.measureBox(), name, source, isAllowed, reason });
  }
}
