import type { DataChangePayload } from '../foundation/types/businessSnapshot';

/** The place of the small consoles in the send chain. They are not served yet: it takes everything and sends nothing. */
export class MiniDeviceHandler {
  /** One of the page's commands about small consoles. */
  takeCommand(_tag: string, _payload: unknown): void {}

  clearMiniDedupCache(): void {}

  dispatchOrlanMiniDataChange(_snapshot: DataChangePayload): void {}
}
