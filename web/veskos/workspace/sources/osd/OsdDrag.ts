import type { LibrarySource } from '../../../inputs/sources/librarySource';
import { dropOsd, planOsdDrop } from '../../../layers/osd/dropOsd';
import type { DropTarget } from '../../canvas/canvasHost';
import { CanvasDrag } from '../CanvasDrag';

/** One drag of a text or a picture that is shown over a programme. */
export class OsdDrag extends CanvasDrag {
  constructor(private readonly source: LibrarySource) {
    super(source.name);
  }

  protected planDrop(target: DropTarget) {
    return planOsdDrop(this.source, target);
  }

  protected carryOut(target: DropTarget): void {
    void dropOsd(this.source, target);
  }
}
