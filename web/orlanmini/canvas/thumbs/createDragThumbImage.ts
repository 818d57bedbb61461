const SIZE = { width: 80, height: 40 };
const BORDER_PX = 2;

/**
 * Draws the tile that follows the finger in a drag: with a green border where it can be dropped, else with a red one.
 */
export function createDragThumbImage(allowed = false): HTMLImageElement {
  const { width, height } = SIZE;
  const canvas = Object.assign(document.createElement('canvas'), SIZE);
  const pen = canvas.getContext('2d');
  if (pen) {
    pen.fillStyle = '#676E7A';
    pen.fillRect(0, 0, width, height);
    pen.strokeStyle = allowed ? '#17CF2A' : '#ff5e5e';
    pen.lineWidth = BORDER_PX;
    pen.setLineDash([4, 4]);
    // Each side begins with a dash of its own.
    const corners = [
      [0, 0],
      [width, 0],
      [width, height],
      [0, height],
      [0, 0],
    ] as const;
    for (const [index, [x, y]] of corners.slice(1).entries()) {
      pen.beginPath();
      pen.moveTo(...(corners[index] ?? corners[0]));
      pen.lineTo(x, y);
      pen.stroke();
    }
  }
  const image = new Image(width, height);
  image.src = canvas.toDataURL('image/png');
  return image;
}
