/*
 * Draws the icon of a tip in the colour of its kind, both looked up in one table.
 */
import { KitIcon, type KitIconName } from '../iconFont';

export type TipKind = keyof typeof TIPS;

/**
 * The `satisfies` checks the icon names and still keeps the four literal keys, from which
 * `TipKind` is derived.
 */
const TIPS = {
  infoTips: { icon: 'icon-information-line', color: 'var(--selected-text)' },
  successTips: { icon: 'icon-checkbox-circle-line', color: 'var(--accepted-text)' },
  warningTips: { icon: 'icon-Warning1', color: 'var(--attention-text)' },
  failTips: { icon: 'icon-close-circle-fill', color: 'var(--error-text)' },
} satisfies Record<string, { icon: KitIconName; color: string }>;

export function TipIcon({ kind }: { kind: TipKind }) {
  return <KitIcon type={TIPS[kind].icon} className="modal-info-tips" style={{ color: TIPS[kind].color }} />;
}
