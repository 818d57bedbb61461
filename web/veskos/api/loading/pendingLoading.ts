// The overlay that covers the page's content while the operator must wait for an answer. The request client enters
// every request that is marked `isLoading`. A quick answer never shows the overlay.

export const LOADING_OVERLAY_IDS = { global: 'J_Loading', layout: 'J_LayoutLoading', fallback: 'Fallback_Loading' };

const GLOBAL_LOADING_POLL_MS = 20;
export const GLOBAL_LOADING_SHOW_DELAY_MS = 500;
export const GLOBAL_LOADING_HIDE_DEBOUNCE_MS = 400;

/** The start of each request that is waited for, by its key, in milliseconds since the epoch. @owner request */
const pendingLoading = new Map<string, number>();

let overlay: HTMLElement | undefined;
let poll: ReturnType<typeof setInterval> | undefined; // @owner request
let hideTimer: ReturnType<typeof setTimeout> | undefined; // @owner request

/** Makes the overlay, which is attached and detached from then on. Without it, as in a worker, nothing is shown. */
export function createGlobalLoading(): HTMLElement {
  overlay ??= Object.assign(document.createElement('div'), {
    id: LOADING_OVERLAY_IDS.global,
    className: 'global-loading',
    role: 'status',
    ariaLive: 'polite',
    ariaBusy: 'true',
  });
  return overlay;
}

export function addPendingLoading(key: string, startedAtMs: number): void {
  pendingLoading.set(key, startedAtMs);
  poll ??= setInterval(showForSlowRequest, GLOBAL_LOADING_POLL_MS);
}

export function removePendingLoading(key: string): void {
  pendingLoading.delete(key);
  scheduleGlobalLoadingHide();
}

/**
 * Hides the overlay a moment later, if no request is waited for by then. So it does not flicker between two requests.
 */
export function scheduleGlobalLoadingHide(): void {
  clearTimeout(hideTimer);
  hideTimer = setTimeout(() => {
    if (pendingLoading.size === 0) hideGlobalLoadingNow();
  }, GLOBAL_LOADING_HIDE_DEBOUNCE_MS);
}

/** Hides the overlay at once. The next request that is waited for brings it back. */
export function hideGlobalLoadingNow(): void {
  clearInterval(poll);
  poll = undefined;
  overlay?.remove();
}

/** Waits for no request any more, as its page is left. A slow device there must not cover the page that runs the show. */
export function forgetPendingLoading(): void {
  pendingLoading.clear();
  hideGlobalLoadingNow();
}

export function showGlobalLoadingNow(): void {
  if (overlay && !hasLoadingOverlay()) document.body.append(overlay);
}

export const hasLoadingOverlay = (): boolean =>
  Object.values(LOADING_OVERLAY_IDS).some((id) => document.getElementById(id) !== null);

function showForSlowRequest(): void {
  const nowMs = Date.now();
  const isSlow = (startedAtMs: number) => nowMs - startedAtMs > GLOBAL_LOADING_SHOW_DELAY_MS;
  if ([...pendingLoading.values()].some(isSlow)) showGlobalLoadingNow();
}
