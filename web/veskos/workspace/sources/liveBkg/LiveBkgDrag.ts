import type { Point, Size } from '../../../../common/geometry/shapes';
import { isPictureSourceType, isScreenSource } from '../../../device/sources/sourceKinds';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { logger } from '../../../foundation/logging/logger';
import type { LibrarySource } from '../../../inputs/sources/librarySource';
import { dropOnLiveBkg, type LiveBkgDropPlan, planLiveBkgDrop } from '../../../layers/liveBkg/dropOnLiveBkg';
import { canvasHostAtom, canvasScaleAtom, type DropTarget, dropPreviewAtom } from '../../canvas/canvasHost';
import { setDragBoxStyle } from '../sourcePanelStore';

const DEFAULT_SOURCE_SIZE: Size = { width: 1920, height: 1080 };

/** One drag of a source to an output of the edited live background. */
export class LiveBkgDrag {
  private target?: DropTarget;
  private plan?: LiveBkgDropPlan;

  constructor(private readonly source: LibrarySource) {}

  move(pointer: Point): void {
    const { source } = this;
    this.target = canvasHostAtom.get()?.findDropTarget(pointer);
    this.plan = this.target && planLiveBkgDrop(source, this.target);
    const { window, output, refusal: reason } = this.plan ?? {};
    const isAllowed = output !== undefined;
    const sceneType = RegionFlag.PGM;
    dropPreviewAtom.set(this.target && window && { guid: this.target.guid, sceneType, window, isAllowed });
    setDragBoxStyle({ ...pointer, ...this.measureBox(), name: source.name, source, isAllowed, reason });
  }

  drop(pointer: Point): void {
    const isOfScreen = isScreenSource(this.source.sourceType);
    if (isOfScreen) logger.info('Pellor-屏幕源拖拽结束-onSignalDragEnd');
    this.move(pointer);
    const { target } = this;
    if (isOfScreen) logger.info('Pellor-屏幕源拖拽结束-setDragBoxStyle');
    this.end();
    if (target) dropOnLiveBkg(this.source, target);
  }

  end(): void {
    dropPreviewAtom.set(undefined);
    setDragBoxStyle(undefined);
  }

  /**
   * Gives the size of the box at the pointer, which is that in which the source is shown. A picture is fitted to its
   * output, so only its shape counts.
   */
  private measureBox(): Size {
    const scale = this.target?.scale ?? { x: canvasScaleAtom.get(), y: canvasScaleAtom.get() };
    const { width, height } = { ...DEFAULT_SOURCE_SIZE, ...this.measureSource() };
    return { width: width * scale.x, height: height * scale.y };
  }

  private measureSource(): Size | undefined {
    const { source } = this;
    if (!source.width || !source.height) return undefined;
    if (!isPictureSourceType(source.sourceType)) return { width: source.width, height: source.height };
    return { width: DEFAULT_SOURCE_SIZE.width, height: (source.height / source.width) * DEFAULT_SOURCE_SIZE.width };
  }
}
