/*
 * Asks WebGL for its texture limit, and falls back to a usual value when there is no context or
 * the question fails.
 */
import type { WebGLRenderer } from 'pixi.js';
import { logger } from '../../../foundation/logging/logger';

const USUAL_MAX_TEXTURE_SIZE = 16_384;

/** The longest side of a texture that the graphics card takes, in pixels. */
export function getMaxTextureSize(renderer: Pick<WebGLRenderer, 'gl'> | undefined): number {
  const gl = renderer?.gl;
  if (!gl) {
    logger.warn(`无法获取WebGL上下文，使用默认纹理尺寸限制${USUAL_MAX_TEXTURE_SIZE}`);
    return USUAL_MAX_TEXTURE_SIZE;
  }
  try {
    // A lost context answers null, which becomes 0 here and so gives the usual size.
    const size = Number(gl.getParameter(gl.MAX_TEXTURE_SIZE)) || USUAL_MAX_TEXTURE_SIZE;
    logger.info(`当前设备WebGL最大纹理尺寸: ${size}x${size}`);
    return size;
  } catch (error) {
    logger.warn(`获取WebGL纹理尺寸限制失败，使用默认值${USUAL_MAX_TEXTURE_SIZE}:`, error);
    return USUAL_MAX_TEXTURE_SIZE;
  }
}
