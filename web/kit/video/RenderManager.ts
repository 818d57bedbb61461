/*
 * Runs the registered draw callbacks from one shared requestAnimationFrame loop, held back to a
 * target rate. Adding a target starts the loop, removing the last one stops it, and a change of
 * page visibility pauses or resumes it. Each frame first requests its successor, then leaves early
 * or counts itself, checks the achieved rate once a second and draws. Destroying a manager is
 * final: it takes no more targets, and getInstance then builds another.
 */
import { clamp } from '../../common/clamp';

/** How often previews are drawn in a second, unless somebody wants another rate. */
export const DEFAULT_FPS = 15;
/**
 * The lower limit keeps the divisor of the frame interval above zero: a request for 0 becomes 1,
 * which gives 1000 ms between draws.
 */
const FPS_LIMITS = [1, 60] as const;
/**
 * Because the period is one second, the frame count serves as the rate without a division.
 */
const CHECK_EVERY_MS = 1000;
/** Below which share of the target rate the page does not keep up. */
const SLOW_SHARE = 0.8;

type Draw = () => void;

/**
 * The page's one frame loop for previews, so that those of all devices are drawn together and none on a hidden page.
 */
export class RenderManager {
  private static instance?: RenderManager;
  /** What draws the previews of each device, by serial number. */
  private readonly renderTargetsMap = new Map<string, Set<Draw>>();
  private targetFPS = DEFAULT_FPS;
  private isRenderActive = false;
  private isDestroyed = false;
  private rafId?: number;
  private lastFrameTime = 0;
  private frameCount = 0;
  private lastPerformanceCheck = 0;
  /**
   * Holds the count of the last completed period. It is 0 before the first one and keeps its value
   * while the loop is stopped.
   */
  private actualFPS = 0;

  constructor() {
    document.addEventListener('visibilitychange', this.followVisibility);
  }

  static getInstance(): RenderManager {
    RenderManager.instance ??= new RenderManager();
    return RenderManager.instance;
  }

  addRenderTarget(sn: string, draw: Draw): void {
    if (this.isDestroyed) {
      console.warn('RenderManager: 已销毁，无法添加渲染目标');
      return;
    }
    // The set makes a repeated registration of the same function for one device harmless, while
    // the same function under two devices is called twice per pass.
    this.renderTargetsMap.set(sn, (this.renderTargetsMap.get(sn) ?? new Set()).add(draw));
    // Does nothing if the loop already runs. On a hidden page the target is only stored, and the
    // visibility handler starts the loop later.
    this.startRenderLoop();
  }

  /** Has a device no longer draw this, or nothing at all. */
  removeRenderTarget(sn: string, draw?: Draw): void {
    const targets = this.renderTargetsMap.get(sn);
    if (draw) targets?.delete(draw);
    // Stops here while the device has other callbacks left. An unknown device also ends here,
    // since its size is undefined and not 0. Without a callback the whole device is dropped below.
    if (draw && targets?.size !== 0) return;
    if (this.renderTargetsMap.delete(sn) && this.renderTargetsMap.size === 0) this.stopRenderLoop();
  }

  removeAllRenderTargets = (sn: string) => this.removeRenderTarget(sn);

  getRenderTargetCount = () => this.listTargets().length;
  getRenderTargetCountBySn = (sn: string) => this.renderTargetsMap.get(sn)?.size ?? 0;
  hasRenderTarget = (sn: string, draw: Draw) => this.renderTargetsMap.get(sn)?.has(draw) ?? false;

  /** Sets the frame rate for the previews of all devices. */
  setTargetFPS(fps: number): void {
    if (this.isDestroyed) {
      console.warn('RenderManager: 已销毁，无法设置帧率');
      return;
    }
    const targetFPS = clamp(fps, ...FPS_LIMITS);
    if (targetFPS === this.targetFPS) return;
    // No restart is needed, because every frame works out the interval afresh.
    this.targetFPS = targetFPS;
    console.info(`RenderManager: 目标FPS已更新为 ${targetFPS}`);
  }

  getTargetFPS = () => this.targetFPS;

  startRenderLoop(): void {
    if (this.isRenderActive || this.isDestroyed || document.hidden) return;
    this.isRenderActive = true;
    // Both times begin at the start, so the first draw comes one interval later and a pause is not
    // counted as slow frames.
    this.lastFrameTime = this.lastPerformanceCheck = performance.now();
    this.frameCount = 0;
    this.rafId = requestAnimationFrame(this.followFrames);
    const count = this.getRenderTargetCount();
    console.info(`RenderManager: 启动RAF渲染循环，目标FPS=${this.targetFPS}，目标数量=${count}`);
  }

  stopRenderLoop(): void {
    if (!this.isRenderActive) return;
    this.isRenderActive = false;
    if (this.rafId !== undefined) cancelAnimationFrame(this.rafId);
    this.rafId = undefined;
    console.info('RenderManager: 停止RAF渲染循环');
  }

  destroy(): void {
    if (this.isDestroyed) {
      console.warn('RenderManager: 已经销毁过了');
      return;
    }
    console.info('RenderManager: 开始销毁...');
    this.stopRenderLoop();
    this.renderTargetsMap.clear();
    document.removeEventListener('visibilitychange', this.followVisibility);
    this.isDestroyed = true;
    // The constructor is public, so another manager may be the shared one and must then stay in
    // place.
    if (RenderManager.instance === this) RenderManager.instance = undefined;
    console.info('RenderManager: 已完全销毁，所有资源已清理');
  }

  getPerformanceInfo() {
    const { targetFPS, actualFPS, isDestroyed } = this;
    const activeTargets = this.getRenderTargetCount();
    return {
      targetFPS,
      actualFPS,
      frameInterval: this.getFrameInterval(),
      activeTargets,
      isActive: this.isRenderActive,
      isDestroyed,
    };
  }

  /** Finds what still runs or is kept although nothing needs it. */
  checkMemoryLeaks(): { hasLeaks: boolean; issues: string[] } {
    const count = this.getRenderTargetCount();
    const issues = [
      this.rafId !== undefined && !this.isRenderActive && 'RAF ID 存在但渲染未激活，可能未正确取消',
      this.isRenderActive && count === 0 && '无渲染目标但仍在运行 RAF',
      this.isDestroyed && RenderManager.instance === this && '已标记销毁但单例仍然存在',
      this.isDestroyed && count > 0 && `已销毁但仍有 ${count} 个渲染目标未清理`,
    ].filter((issue) => issue !== false);
    return { hasLeaks: issues.length > 0, issues };
  }

  private readonly followVisibility = () => {
    if (document.hidden) {
      this.stopRenderLoop();
      console.info('RenderManager: 页面隐藏，暂停RAF渲染');
    } else if (this.renderTargetsMap.size > 0) {
      this.startRenderLoop();
      console.info('RenderManager: 页面显示，恢复RAF渲染');
    }
  };

  private readonly followFrames = (timeMs: number) => {
    if (!this.isRenderActive) return;
    // Requested before drawing, so that a callback which removes the last target cancels this very
    // request and the loop really ends.
    this.rafId = requestAnimationFrame(this.followFrames);
    const frameInterval = this.getFrameInterval();
    const elapsedMs = timeMs - this.lastFrameTime;
    // At 15 draws a second the interval is about 66.7 ms. A frame after 80 ms draws and moves the
    // last time to 13.3 ms ago, so the next is due in 53.3 ms. After 150 ms there is still just
    // one draw, as missed ones are not made up.
    if (elapsedMs < frameInterval) return;
    // The rhythm stays, so that a late frame does not put off those after it.
    this.lastFrameTime = timeMs - (elapsedMs % frameInterval);
    this.drawAll(timeMs);
  };

  private drawAll(timeMs: number): void {
    this.frameCount++;
    this.checkRate(timeMs);
    // The list is a copy, so callbacks may add or remove targets during the pass. One removed
    // meanwhile is still called this time.
    for (const draw of this.listTargets()) {
      try {
        draw();
      } catch (error) {
        console.error('RenderManager: 渲染回调执行错误', error);
      }
    }
  }

  private checkRate(timeMs: number): void {
    if (timeMs - this.lastPerformanceCheck < CHECK_EVERY_MS) return;
    this.actualFPS = this.frameCount;
    this.frameCount = 0;
    this.lastPerformanceCheck = timeMs;
    const { actualFPS, targetFPS } = this;
    // With a target of 15 the threshold is 12, so 11 frames bring a warning and 12 do not.
    if (actualFPS < SLOW_SHARE * targetFPS) {
      console.warn(`RenderManager: 性能警告 - 实际FPS(${actualFPS}) 低于目标FPS(${targetFPS})`);
    }
  }

  private listTargets = () => [...this.renderTargetsMap.values()].flatMap((targets) => [...targets]);

  private getFrameInterval = () => 1000 / this.targetFPS;
}
