/*
 * Translates the look tokens of a theme into antd's theme configuration. `buildFrameworkTheme`
 * picks the light or dark base algorithm, then gathers the general tokens from `describeColors`
 * and `describeMeasures` and the exceptions for single controls from `describeControls`. Colours
 * depend on the theme alone, while heights and some paddings also depend on touch. A value for one
 * control wins over the general token of the same name, but only inside that control.
 */
import { theme as frameworkThemes, type MappingAlgorithm, type ThemeConfig } from 'antd';
import { getControlHeightPx, TOUCH_AREA_PX } from './sizes';
import { buildLookTokens, isDarkTheme, type LookTokens, THEME_TOKEN_MAPS, type ThemeId } from './tokens';
import { BLACK, mixColors, WHITE, withOpacity } from './tokens/colorMath';

const RADIUS_PX = 6;
const TEXT_PX = 13;
/**
 * Shared by cards, collapses, buttons, dividers and tables, so a change here moves them all
 * together.
 */
const PANEL_PADDING_PX = 12;
const LIST_ROW_PX = 28;

/** Hands a theme to the ready-made controls, so that none of them is styled by hand. */
export function buildFrameworkTheme(theme: ThemeId, isTouch: boolean): ThemeConfig {
  const look = buildLookTokens(theme);
  const baseAlgorithm = isDarkTheme(theme) ? frameworkThemes.darkAlgorithm : frameworkThemes.defaultAlgorithm;
  // These colours have a meaning and must stay as they are. The dark algorithm would dull them.
  const signals = {
    colorPrimary: look.selected,
    colorInfo: look.selected,
    colorLink: look['selected-text'],
    colorSuccess: look.accepted,
    colorWarning: look.attention,
    colorError: look['error-text'],
  };
  // The signals are spread last to win over what the base algorithm derived from them. They are
  // also in `token` below, where they serve as the seeds for the derived shades.
  const algorithm: MappingAlgorithm = (seed, derived) => ({ ...baseAlgorithm(seed, derived), ...signals });

  // The spread groups have no key in common at present. If one is added twice, the later one wins.
  // `colorTextLightSolid` is the general text colour on solid fills; controls that use
  // `selectedFill` replace it with the colour that belongs to their fill.
  return {
    algorithm,
    token: {
      ...signals,
      ...describeColors(look),
      ...describeMeasures(isTouch),
      colorTextBase: look.text,
      colorBgBase: look.panel,
      colorTextLightSolid: THEME_TOKEN_MAPS[theme].retWhite,
      colorBgMask: THEME_TOKEN_MAPS[theme].bk50,
      colorBgSpotlight: THEME_TOKEN_MAPS[theme].bgPop03,
    },
    components: describeControls(look, isTouch),
  };
}

function describeColors(look: LookTokens): ThemeConfig['token'] {
  // `colorBgContainer` is the colour of fields here. Controls that are surfaces and not fields
  // must set their own, as Card, Table and Tree do in `describeControls`.
  return {
    colorText: look.text,
    colorTextSecondary: look['text-quiet'],
    colorTextTertiary: look['text-quiet'],
    colorTextQuaternary: look['text-hint'],
    colorTextPlaceholder: look['text-hint'],
    colorTextDisabled: look['text-disabled'],
    colorBgLayout: look.canvas,
    colorBgContainer: look.field,
    colorBgContainerDisabled: withOpacity(look.text, 0.04),
    colorBgElevated: look.floating,
    colorBorder: look['line-strong'],
    colorBorderDisabled: look.line,
    colorBorderSecondary: look.line,
    colorSplit: look.line,
    colorPrimaryBg: look['selected-soft'],
    colorPrimaryBgHover: withOpacity(look.selected, 0.26),
    // This is the colour of the focus ring.
    colorPrimaryBorder: look['selected-text'],
    colorPrimaryHover: look['selected-text'],
    colorPrimaryText: look['selected-text'],
    colorLinkHover: look.text,
    colorInfoBg: look['selected-soft'],
    colorInfoBorder: withOpacity(look.selected, 0.5),
    colorSuccessBg: look['accepted-soft'],
    colorSuccessBorder: withOpacity(look.accepted, 0.5),
    colorSuccessText: look['accepted-text'],
    colorWarningBg: look['attention-soft'],
    colorWarningBorder: withOpacity(look.attention, 0.5),
    colorWarningText: look['attention-text'],
    colorErrorBg: look['error-soft'],
    colorErrorBorder: withOpacity(look.error, 0.5),
    colorErrorText: look['error-text'],
    colorErrorOutline: look['error-soft'],
    colorWarningOutline: look['attention-soft'],
    controlItemBgHover: look.hover,
    controlOutline: withOpacity(look.selected, 0.3),
    boxShadow: look['floating-shadow'],
    boxShadowSecondary: look['floating-shadow'],
  };
}

function describeMeasures(isTouch: boolean): ThemeConfig['token'] {
  // The three heights are 40, 32 and 24 plus the offset in `componentSizeScale`. With touch none
  // is below 44, so at offset 0 all three become 44. The offset is read during this call, so a
  // later change of it needs a newly built theme.
  return {
    fontFamily: 'var(--font)',
    fontSize: TEXT_PX,
    fontSizeSM: 11,
    fontSizeLG: 14,
    fontSizeIcon: 14,
    borderRadius: RADIUS_PX,
    borderRadiusLG: RADIUS_PX,
    controlHeight: getControlHeightPx('middle', isTouch),
    controlHeightLG: getControlHeightPx('large', isTouch),
    controlHeightSM: getControlHeightPx('small', isTouch),
    lineWidthFocus: 2,
    motionDurationFast: '0.06s',
    motionDurationMid: '0.1s',
    motionDurationSlow: '0.15s',
  };
}

function describeControls(look: LookTokens, isTouch: boolean): ThemeConfig['components'] {
  // Rows of trees and select lists share this height: 44 under a finger, otherwise 28.
  const rowHeight = isTouch ? TOUCH_AREA_PX : LIST_ROW_PX;
  // The general `colorPrimary` is the mark colour, which is not adjusted for text on top of it.
  // Controls that put text on a selected fill take this pair instead. The two belong together,
  // since `on-selected` is chosen to suit the fill.
  const selectedFill = { colorPrimary: look['selected-fill'], colorTextLightSolid: look['on-selected'] };
  /** A filled control moves away from the colour of its text, so that it stays readable under the pointer. */
  const deepen = (name: 'selected' | 'error', share: number) =>
    mixColors(look[`${name}-fill`], look[`on-${name}`] === WHITE ? BLACK : WHITE, share);
  // antd draws the tick in `colorWhite`, so it has to follow the text colour of the fill, which is
  // not white in each theme.
  const checkbox = { colorWhite: look['on-selected'], colorBorder: look['text-hint'] };
  const tree = {
    titleHeight: rowHeight,
    indentSize: 20,
    nodeSelectedBg: look['selected-soft'],
    nodeHoverBg: look.hover,
  };

  // `deepen` gives two steps, 0.12 under the pointer and 0.24 while pressed: with white text the
  // fill moves that far towards black, otherwise towards white. Button has to set its own hover
  // colours, because the general `colorPrimaryHover` is a text colour. Without touch, the spread
  // of `false` in DatePicker adds nothing, and antd's own cell sizes stay.
  return {
    Button: {
      ...selectedFill,
      colorPrimaryHover: deepen('selected', 0.12),
      colorPrimaryActive: deepen('selected', 0.24),
      primaryColor: look['on-selected'],
      colorError: look['error-fill'],
      colorErrorHover: deepen('error', 0.12),
      colorErrorActive: deepen('error', 0.24),
      dangerColor: look['on-error'],
      defaultBg: look.button,
      defaultHoverBg: mixColors(look.button, look.text, 0.08),
      defaultHoverColor: look.text,
      defaultHoverBorderColor: look['text-hint'],
      defaultActiveBg: mixColors(look.button, look.text, 0.14),
      defaultActiveColor: look.text,
      defaultActiveBorderColor: look['text-hint'],
      defaultShadow: 'none',
      primaryShadow: 'none',
      dangerShadow: 'none',
      fontWeight: 500,
      iconGap: 6,
      paddingInline: PANEL_PADDING_PX,
    },
    Card: { colorBgContainer: look.panel, bodyPadding: PANEL_PADDING_PX, headerPadding: PANEL_PADDING_PX },
    Checkbox: checkbox,
    Collapse: { headerBg: look.bar, contentBg: look.panel, contentPadding: PANEL_PADDING_PX, colorBorder: look.line },
    DatePicker: { ...selectedFill, ...(isTouch && { cellHeight: 36, cellWidth: TOUCH_AREA_PX }) },
    Divider: { marginLG: PANEL_PADDING_PX },
    Form: { labelColor: look['text-quiet'], itemMarginBottom: 8 },
    Modal: { titleFontSize: 14 },
    Pagination: { itemActiveColor: look['selected-text'] },
    Progress: { defaultColor: look.selected, remainingColor: look.line },
    Radio: { ...selectedFill, colorBorder: look['text-hint'], buttonSolidCheckedColor: look['on-selected'] },
    Segmented: { trackBg: look.hover, itemSelectedBg: look.pressed, trackPadding: isTouch ? 0 : 2 },
    Select: { optionHeight: rowHeight, optionSelectedFontWeight: 500 },
    Slider: {
      railBg: look.pressed,
      railHoverBg: withOpacity(look.text, 0.22),
      trackBg: look.selected,
      trackHoverBg: look.selected,
      handleColor: look.selected,
      handleActiveColor: look.selected,
    },
    // The words beside the sign have its colour.
    Spin: { colorPrimary: look['selected-text'] },
    Switch: {
      colorPrimaryHover: look.selected,
      colorTextQuaternary: withOpacity(look.text, 0.28),
      colorTextTertiary: withOpacity(look.text, 0.4),
    },
    Table: {
      colorBgContainer: look.panel,
      headerBg: look.bar,
      headerColor: look['text-quiet'],
      cellPaddingBlock: isTouch ? PANEL_PADDING_PX : 8,
      cellPaddingInline: PANEL_PADDING_PX,
    },
    Tabs: { itemColor: look['text-quiet'], itemSelectedColor: look.text, itemHoverColor: look.text },
    Tree: { ...tree, ...checkbox, colorBgContainer: 'transparent' },
    TreeSelect: { ...tree, colorWhite: look['on-selected'] },
  };
}
