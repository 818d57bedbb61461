// Protects layers that are on air: they may be changed only while their screen is switched to programme editing.
import { LayerCommandCode } from '../../foundation/enums/commands';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { isMember } from '../../foundation/enums/memberName';
import { OnOff } from '../../foundation/enums/screen';
import { isOnAll, isOnAny } from '../screenRules/commonState';
import { findScreenByGuid } from '../screenRules/screenLookup';
import type { LayerOnScreen } from './layerLookup';

interface Command {
  command: number;
}

interface GuardedScreen {
  deviceList: readonly { screenInfo: { pgmEdit: OnOff }; isOffline?: boolean }[];
}

/** Whether the programme of a screen is being edited. Where a device has not followed, it stays protected. */
export const isProgrammeEdited = (screen: GuardedScreen) => isOnAll(screen, ({ pgmEdit }) => pgmEdit === OnOff.on);

/** Whether any device takes edits of the programme. PGM EDIT then ends that on all of them. */
export const isProgrammeOpen = (screen: GuardedScreen) => isOnAny(screen, ({ pgmEdit }) => pgmEdit === OnOff.on);

const isEditable = (sceneType: RegionFlag | undefined, screen: GuardedScreen | undefined) =>
  sceneType !== RegionFlag.PGM || (screen !== undefined && isProgrammeEdited(screen));

const leavesLayersAlone = (command: Command | undefined) =>
  command !== undefined && !isMember(LayerCommandCode, command.command);

/**
 * Whether a command may be carried out on the activated screen. Selecting a layer is always allowed, because that
 * changes nothing on air.
 */
export const isLayerCommandAllowed = (
  activated: { sceneType?: RegionFlag } | undefined,
  command: Command,
  screen: GuardedScreen | undefined,
) =>
  isEditable(activated?.sceneType, screen) ||
  command.command === LayerCommandCode.layerSelect ||
  leavesLayersAlone(command);

/**
 * Whether a command may be carried out on the selected layers. A single protected layer among them is enough to forbid
 * it.
 */
export const isSelectedLayersCommandAllowed = (
  selectedLayers: readonly LayerOnScreen[],
  screens: readonly (GuardedScreen & { guid: string })[],
  command?: Command,
) =>
  leavesLayersAlone(command) ||
  selectedLayers.every(({ layerIdObj }) =>
    isEditable(layerIdObj.sceneType, findScreenByGuid(layerIdObj.screenGuid, screens)),
  );
