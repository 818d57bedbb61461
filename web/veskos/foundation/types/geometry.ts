/**
 * Describes plain sizes and placed rectangles; a `Rectangle` also serves as a `Size`.
 */
export interface Size {
  width: number;
  height: number;
}

export interface Rectangle extends Size {
  x: number;
  y: number;
}
