/*
 * Checks both guards of the programme: one judges a command by the activated scene, the other by
 * the scenes of the selected layers. Screens are built from the pgmEdit state of each of their
 * devices.
 */
import { describe, expect, it } from 'vitest';
import { FuncCommandCode, LayerCommandCode } from '../../foundation/enums/commands';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { isLayerCommandAllowed, isSelectedLayersCommandAllowed } from './programmeGuard';

const { PGM, PVW } = RegionFlag;
const layerOn = (screenGuid: string, sceneType: RegionFlag) => ({ layerIdObj: { screenGuid, sceneType } });

describe('the programme', () => {
  const screen = (guid: string, ...states: OnOff[]) => ({
    guid,
    deviceList: states.map((pgmEdit) => ({ screenInfo: { pgmEdit } })),
  });
  // One device of two has not followed, which is enough to keep the screen protected.
  const closed = screen('closed', OnOff.on, OnOff.off);
  const open = screen('open', OnOff.on, OnOff.on);

  // An unknown screen counts as protected. On a closed one, layerSelect passes by its own
  // exception, and take because it is no layer command.
  it.each([
    [LayerCommandCode.layerCreate, PGM, closed, false],
    [LayerCommandCode.layerZOrder, PGM, closed, false],
    [LayerCommandCode.inputSwitch, PGM, undefined, false],
    [LayerCommandCode.layerSelect, PGM, closed, true],
    [FuncCommandCode.take, PGM, closed, true],
    [LayerCommandCode.layerCreate, PGM, open, true],
    [LayerCommandCode.layerCreate, PVW, closed, true],
  ])('lets command %i in scene %i of %o pass: %s', (command, sceneType, screen, isAllowed) => {
    expect(isLayerCommandAllowed({ sceneType }, { command }, screen)).toBe(isAllowed);
  });

  // This guard makes no exception for layerSelect, so the protected layer is refused even for that
  // command.
  it('is protected wherever its layer stands in the selection', () => {
    const allows = (...layers: ReturnType<typeof layerOn>[]) =>
      isSelectedLayersCommandAllowed(layers, [closed, open], { command: LayerCommandCode.layerSelect });
    expect(allows(layerOn('closed', PVW), layerOn('open', PGM))).toBe(true);
    expect(allows(layerOn('closed', PGM))).toBe(false);
    expect(allows(layerOn('open', PGM), layerOn('closed', PGM))).toBe(false);
  });
});
