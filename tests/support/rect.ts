export const rect = (x: number, y: number, width: number, height: number) => ({ x, y, width, height });
