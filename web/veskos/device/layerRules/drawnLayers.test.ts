/*
 * Checks that listDrawnLayers drops what is not drawn and sorts the rest by tier before z-order,
 * from input that is deliberately out of order.
 */
import { expect, test } from 'vitest';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { listDrawnLayers } from './drawnLayers';

const { bkg, normal, cut, echo, logo, osd } = LayerTypeBit;

test('a logo lies in front of newer layers, and a background behind them whatever its z-order', () => {
  const layer = (type: LayerTypeBit, zorder: number, enable = OnOff.on) => ({ layerIdObj: { type }, zorder, enable });
  const [back, first, second, mark, text] = [
    layer(bkg, 9),
    layer(normal, 1),
    layer(normal, 5),
    layer(logo, 2),
    layer(osd, 0),
  ];
  // The cut and echo layers are enabled and drop out by type alone, the normal one by its switch.
  const hidden = [layer(cut, 1), layer(echo, 8), layer(normal, 3, OnOff.off)];
  expect(listDrawnLayers([text, mark, second, ...hidden, first, back])).toEqual([back, first, second, mark, text]);
});
