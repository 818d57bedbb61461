import type { Point, Size } from '../../../../common/geometry/shapes';
import { isPictureSourceType, isScreenSource } from '../../../device/sources/sourceKinds';
import { logger } from '../../../foundation/logging/logger';
import type { LibrarySource } from '../../../inputs/sources/librarySource';
import { dropOnLiveBkg, planLiveBkgDrop } from '../../../layers/liveBkg/dropOnLiveBkg';
import { canvasScaleAtom, type DropTarget } from '../../canvas/canvasHost';
import { CanvasDrag } from '../CanvasDrag';

const DEFAULT_SOURCE_SIZE: Size = { width: 1920, height: 1080 };

/** Gives the kind of a source as the log names it. Only drags of screens and pictures are followed there. */
export const nameDraggedKind = ({ sourceType }: Pick<LibrarySource, 'sourceType'>): string | undefined =>
  isScreenSource(sourceType) ? '屏幕源' : isPictureSourceType(sourceType) ? '图片源' : undefined;

/** One drag of a source to an output of the edited live background. */
export class LiveBkgDrag extends CanvasDrag {
  constructor(private readonly source: LibrarySource) {
    super(source.name, source);
  }

  override drop(pointer: Point): void {
    const kind = nameDraggedKind(this.source);
    if (kind) logger.info(`Pellor-${kind}拖拽结束-onSignalDragEnd`);
    super.drop(pointer);
    if (kind) logger.info(`Pellor-${kind}拖拽结束-setDragBoxStyle`);
  }

  protected planDrop(target: DropTarget) {
    const { window, refusal, output } = planLiveBkgDrop(this.source, target);
    return { window, refusal, isIdle: !output };
  }

  protected carryOut(target: DropTarget): void {
    dropOnLiveBkg(this.source, target);
  }

  /**
   * Gives the size of the box at the pointer, which is that in which the source is shown. A picture is fitted to its
   * output, so only its shape counts.
   */
  protected override measureBox(): Size {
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
