/** The pictures of the page's sprite by name, each drawn on a square of its `size`. */
export const SVG_ICONS = {
  'interface-test-icon': {
    size: 96,
    drawing:
      '<g fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round">' +
      '<rect x="8" y="14" width="80" height="46" rx="4"/><path d="M4 72h88l-6 12H10z"/>' +
      '<path d="M62 37H34M44 27L34 37l10 10"/></g>',
  },
  'udisk-model-logexport': {
    size: 48,
    drawing:
      '<g fill="none" stroke="currentColor" stroke-width="2" stroke-linecap="round" stroke-linejoin="round">' +
      '<path d="M15 16h18v22a4 4 0 0 1-4 4H19a4 4 0 0 1-4-4zM18 16V6h12v10M22 10v2M26 10v2"/>' +
      '<path d="M24 22v12M19 29l5 5 5-5"/></g>',
  },
} satisfies Record<string, { size: number; drawing: string }>;

export type SvgIconName = keyof typeof SVG_ICONS;
