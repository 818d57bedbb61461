// Layers that are on air may be changed only while their screen is switched to programme editing.
import { LayerCommandCode } from '../../foundation/enums/commands';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { isMember } from '../../foundation/enums/memberName';
import { OnOff } from '../../foundation/enums/screen';
import { findScreenByGuid } from '../screenRules/screenLookup';
import type { LayerOnScreen } from './layerLookup';

interface Command {
  command: number;
}

interface GuardedScreen {
  pgmEdit?: OnOff;
}

const isEditable = (sceneType: RegionFlag | undefined, screen: GuardedScreen | undefined) =>
  sceneType !== RegionFlag.PGM || screen?.pgmEdit === OnOff.on;

const leavesLayersAlone = (command: Command | undefined) =>
  command !== undefined && !isMember(LayerCommandCode, command.command);

/** For a command on the activated screen. Selecting a layer changes nothing on air. */
export const isLayerCommandAllowed = (
  activated: { sceneType?: RegionFlag } | undefined,
  command: Command,
  screen: GuardedScreen | undefined,
) =>
  isEditable(activated?.sceneType, screen) ||
  command.command === LayerCommandCode.layerSelect ||
  leavesLayersAlone(command);

/** For a command on the selected layers. One protected layer among them refuses it. */
export const isSelectedLayersCommandAllowed = (
  selectedLayers: readonly LayerOnScreen[],
  screens: readonly (GuardedScreen & { guid: string })[],
  command?: Command,
) =>
  leavesLayersAlone(command) ||
  selectedLayers.every(({ layerIdObj }) =>
    isEditable(layerIdObj.sceneType, findScreenByGuid(layerIdObj.screenGuid, screens)),
  );
