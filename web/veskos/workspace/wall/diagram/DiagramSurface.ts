import type { Size } from '../../../../common/geometry/shapes';
import type { Viewport } from '../../../../common/geometry/viewport';
import { themeChoice } from '../../../../kit/theme/tokens';
import { createAtom } from '../../../foundation/stores/atom';
import { stopAll } from '../../../foundation/utils/stopAll';
import { keepRenderer } from '../../canvas/drawing/keepRenderer';
import { watchPixelRatio } from '../../canvas/drawing/watchPixelRatio';
import type { WallPictures, WallSheet } from './createWallRenderer';
import { giveBackLetters, type Letters, takeLetters } from './Letters';
import { readWallColours, type WallColours } from './paintWall';

interface Diagram {
  /** The name of the diagram in the store of what cannot be drawn. */
  name: string;
  /** Draws the diagram. It is called once a frame at most, and only after `requestFrame`. */
  draw(): void;
  onResize(): void;
  /** Is called when letters or colours are others, so that everything has to be painted anew. */
  onNewLook(): void;
}

/**
 * The element on which a diagram of many rectangles and letters is drawn. It follows the size of the element, the theme
 * and the sharpness of the screen, and gets another renderer when the graphics card takes the old one away.
 */
export class DiagramSurface {
  /** Whether this computer cannot draw the diagram. */
  readonly unavailableAtom;
  size: Size = { width: 0, height: 0 };
  letters: Letters = takeLetters();
  colours: WallColours = readWallColours();
  readonly stop: () => void;
  private readonly getRenderer: () => { draw: DrawSheets } | undefined;
  private frame: number | undefined;
  private isStopped = false;

  constructor(
    element: HTMLElement,
    private readonly diagram: Diagram,
  ) {
    this.unavailableAtom = createAtom(`${diagram.name}-unavailable`, false);
    const renderer = keepRenderer(element, {
      create: async (...of) => (await import('./createWallRenderer')).createWallRenderer(...of),
      requestFrame: this.requestFrame,
      onUnavailable: this.unavailableAtom.set,
    });
    this.getRenderer = renderer.get;
    const observer = new ResizeObserver(() => {
      this.size = { width: element.clientWidth, height: element.clientHeight };
      diagram.onResize();
    });
    observer.observe(element);
    const renew = () => {
      this.letters = takeLetters();
      this.colours = readWallColours();
      diagram.onNewLook();
    };
    this.stop = stopAll(
      () => {
        this.isStopped = true;
        if (this.frame !== undefined) cancelAnimationFrame(this.frame);
        observer.disconnect();
      },
      renderer.stop,
      () => giveBackLetters(this.letters),
      themeChoice.subscribe(renew),
      watchPixelRatio(renew),
    );
  }

  readonly requestFrame = (): void => {
    if (!this.isStopped) this.frame ??= requestAnimationFrame(this.drawFrame);
  };

  show(sheets: readonly (WallSheet | WallPictures)[], viewport: Viewport): void {
    this.getRenderer()?.draw(sheets, this.letters, viewport, this.size);
  }

  private readonly drawFrame = (): void => {
    this.frame = undefined;
    if (this.size.width > 0 && this.size.height > 0 && this.getRenderer()) this.diagram.draw();
  };
}

type DrawSheets = (
  sheets: readonly (WallSheet | WallPictures)[],
  letters: Letters,
  viewport: Viewport,
  size: Size,
) => void;
