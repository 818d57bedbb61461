/** How often the previews are drawn in a second. */
const TARGET_FPS = 15;
const FRAME_INTERVAL_MS = 1000 / TARGET_FPS;
const CHECK_EVERY_MS = 1000;
/** Below which share of the target rate the page does not keep up. */
const SLOW_SHARE = 0.8;

/**
 * The page's one frame loop for previews, so that those of all devices are drawn together and none on a hidden page.
 */
export class RenderManager {
  private static instance?: RenderManager;
  /** What draws the previews of each device, by serial number. */
  private readonly renderTargetsMap = new Map<string, () => void>();
  private rafId?: number;
  private lastFrameTime = 0;
  private frameCount = 0;
  private lastPerformanceCheck = 0;

  constructor() {
    document.addEventListener('visibilitychange', () => this.startOrStop());
  }

  static getInstance(): RenderManager {
    RenderManager.instance ??= new RenderManager();
    return RenderManager.instance;
  }

  addRenderTarget(sn: string, draw: () => void): void {
    this.renderTargetsMap.set(sn, draw);
    this.startOrStop();
  }

  removeRenderTarget(sn: string): void {
    this.renderTargetsMap.delete(sn);
    this.startOrStop();
  }

  private startOrStop(): void {
    const isNeeded = this.renderTargetsMap.size > 0 && !document.hidden;
    if (isNeeded && this.rafId === undefined) {
      this.lastFrameTime = this.lastPerformanceCheck = performance.now();
      this.frameCount = 0;
      this.rafId = requestAnimationFrame(this.followFrames);
      console.info(`RenderManager: 启动RAF渲染循环，目标数量=${this.renderTargetsMap.size}`);
    } else if (!isNeeded && this.rafId !== undefined) {
      cancelAnimationFrame(this.rafId);
      this.rafId = undefined;
      console.info('RenderManager: 停止RAF渲染循环');
    }
  }

  private readonly followFrames = (timeMs: number) => {
    this.rafId = requestAnimationFrame(this.followFrames);
    const elapsedMs = timeMs - this.lastFrameTime;
    if (elapsedMs < FRAME_INTERVAL_MS) return;
    // The rhythm stays, so that a late frame does not put off those after it.
    this.lastFrameTime = timeMs - (elapsedMs % FRAME_INTERVAL_MS);
    this.drawAll(timeMs);
  };

  private drawAll(timeMs: number): void {
    this.frameCount++;
    this.checkRate(timeMs);
    for (const draw of this.renderTargetsMap.values()) {
      try {
        draw();
      } catch (error) {
        console.error('RenderManager: 渲染回调执行错误', error);
      }
    }
  }

  private checkRate(timeMs: number): void {
    if (timeMs - this.lastPerformanceCheck < CHECK_EVERY_MS) return;
    if (this.frameCount < SLOW_SHARE * TARGET_FPS) {
      console.warn(`RenderManager: 性能警告 - 实际FPS(${this.frameCount}) 低于目标FPS(${TARGET_FPS})`);
    }
    this.frameCount = 0;
    this.lastPerformanceCheck = timeMs;
  }
}
