// The sizes of views that are laid out in two ways: for a mouse, and larger for a finger.

const FONT_FAMILY = "Arial,'MicroSoft Yahei'";

export const SIZE_TOKENS = {
  fontFamily: FONT_FAMILY,
  fontSize10: '10px',
  fontSize12: '12px',
  fontSize14: '14px',
  fontSize16: '16px',

  customGroupModalWidth: '720px',
  customGroupModalHeight: '686px',
  customGroupModalBodyPadding: '24px',
  customGroupModalControlHeight: '28px',
  customGroupModalControlWidth: '608px',
  customGroupModalFormRowGap: '8px',
  customGroupModalTransferGap: '8px',
  customGroupModalRowHeight: '32px',
  customGroupModalCheckboxSize: '16px',
  customGroupModalTreeRowPaddingX: '8px',
  customGroupModalHierarchySwitcherSize: '14px',
};

export type SizeTokens = typeof SIZE_TOKENS;

/** The sizes for a finger. The small font sizes are one step larger than their names say. */
export const SIZE_TOKENS_EXTENDED: SizeTokens & { normalPadding10: string } = {
  ...SIZE_TOKENS,
  normalPadding10: '10px',
  fontSize10: '12px',
  fontSize12: '14px',
  fontSize14: '16px',

  customGroupModalWidth: '900px',
  customGroupModalHeight: '780px',
  customGroupModalBodyPadding: '32px 16px',
  customGroupModalControlHeight: '32px',
  customGroupModalControlWidth: '768px',
  customGroupModalFormRowGap: '32px',
  customGroupModalTransferGap: '16px',
  customGroupModalRowHeight: '40px',
  customGroupModalCheckboxSize: '20px',
  customGroupModalTreeRowPaddingX: '12px',
  customGroupModalHierarchySwitcherSize: '20px',
};

/** Sets the sizes for style sheets, which read each as a variable of its name, such as `--fontSize12`. */
export function applySizeTokens(tokens: SizeTokens): void {
  for (const [name, size] of Object.entries(tokens)) document.documentElement.style.setProperty(`--${name}`, size);
}
