// @vitest-environment happy-dom
import { existsSync } from 'node:fs';
import { expect, test } from 'vitest';
import { InterfaceCategory, InterfaceType, SignalState } from '../enums/interface';
import { getInterfaceLineIconUrl, INTERFACE_CATEGORY_LABELS, INTERFACE_ICON_CLASS } from './interfaceIcons';

const { noSignal, haveSignal, haveSignalBackup, superLoad } = SignalState;
/**
 * Cuts off everything up to the icon folder, because the function returns an absolute address that
 * depends on the base of the document. An undefined result passes through.
 */
const readPath = (type: InterfaceType | undefined, state?: SignalState) =>
  getInterfaceLineIconUrl(type, state)?.replace(/^.*assets\/svg\/interfaces\//, '');

// RS485 and HDMI_AUX_1_3 borrow the folders of other connectors, and the missing state falls back
// to noSignal.
test.each([
  [InterfaceType.HDMI_2_0, haveSignalBackup, 'HDMI/HDMI_line_haveSignalBackup.svg'],
  [InterfaceType.RS485, undefined, 'DP/DP_line_noSignal.svg'],
  [InterfaceType.HDMI_AUX_1_3, superLoad, 'DVI/DVI_line_superLoad.svg'],
  [InterfaceType.MosaicSource, haveSignal, 'Mosaic/Mosaic_line_haveSignal.svg'],
  [InterfaceType.USB4, noSignal, 'USB3/USB3_line_noSignal.svg'],
])('a connector of type %s in state %s has the icon %s, which comes with the page', (type, state, path) => {
  expect(readPath(type, state)).toBe(path);
  // The path is relative to the working directory, so the tests must run from the folder that
  // contains web.
  expect(existsSync(`web/veskos/public/assets/svg/interfaces/${path}`)).toBe(true);
});

test('what has no icon, glyph or label of its own', () => {
  // The arrow function passes the type alone; handing readPath to map directly would use the index
  // as the state.
  expect([InterfaceType.TYPE_C, InterfaceType.LINK, undefined].map((type) => readPath(type))).toEqual(
    Array(3).fill(undefined),
  );
  // This type is absent from the glyph overrides, so it keeps its folder's name.
  expect(INTERFACE_ICON_CLASS[InterfaceType.HDMI_1_4_DL]).toBe('HDMI');
  expect(INTERFACE_CATEGORY_LABELS[InterfaceCategory.SDI]).toBe('12G-SDI');
});
