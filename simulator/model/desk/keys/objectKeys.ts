/*
 * Translates the business snapshot into what the keys of screens, layers, sources and presets show
 * and send. Each list function maps the records of one kind to placed objects with a label, a
 * light, notes, commands and a payload, and adds a command for free keys where there is one.
 * Nothing is stored: lights and commands follow from the snapshot passed in, so a new snapshot
 * needs a new call.
 */
import { ActiveRegion } from '../../../../web/veskos/foundation/enums/businessSnapshot';
import {
  InputCommandCode,
  LayerCommandCode,
  PresetCommandCode,
  ScreenCommandCode,
} from '../../../../web/veskos/foundation/enums/commands';
import { ConsoleKeyCode } from '../../../../web/veskos/foundation/enums/desk';
import { CommandCategory, RegionUsage } from '../../../../web/veskos/foundation/enums/keyArea';
import type { Desk } from '../sections';
import { listNotes, type ObjectKeys, type PlacedObject } from './keyMeaning';

type Snapshot = Desk['businessSnapshot'];

/**
 * Takes the first screen whose activeRegion is set, and gives undefined if there is none.
 */
export const findActiveScreen = ({ screens = [] }: Snapshot) => screens.find(({ activeRegion }) => activeRegion);

export function listScreenKeys({ screens = [] }: Snapshot): ObjectKeys {
  // The command depends on the present state: a selected screen sends screenUnselect and any other
  // screenSelect, so pressing again undoes the choice.
  const objects = screens.map(
    ({ uid, type, name, index, selected, activeRegion, lockedPgm }): PlacedObject => ({
      index,
      id: uid,
      label: name,
      light: selected ? 'on' : 'off',
      notes: listNotes({
        PVW: activeRegion === ActiveRegion.PVW,
        PGM: activeRegion === ActiveRegion.PGM,
        unlocked: !lockedPgm,
      }),
      command: selected ? ScreenCommandCode.screenUnselect : ScreenCommandCode.screenSelect,
      deleteCommand: ScreenCommandCode.screenDelete,
      clearCommand: ScreenCommandCode.screenDeleteMuti,
      payload: { uid, type },
    }),
  );
  return { objects, freeKeyCommand: ScreenCommandCode.screenCreate };
}

/** The keys of the active region's layers. Each region of each screen numbers its layers from 1. */
export function listLayerKeys(snapshot: Snapshot): ObjectKeys {
  const screen = findActiveScreen(snapshot);
  // Layers are matched by screen and region together, since the same number occurs in several
  // regions. The region of a layer is turned into a number first, because the strict comparison
  // would otherwise fail on a string.
  const objects = (snapshot.layers ?? [])
    .filter(({ attachScreenUid, region }) => attachScreenUid === screen?.uid && Number(region) === screen.activeRegion)
    .map(
      ({ id, deviceSn, name, index, selected, enable }): PlacedObject => ({
        index,
        id,
        label: name,
        light: selected ? 'on' : 'off',
        notes: listNotes({ hidden: !enable }),
        command: LayerCommandCode.layerSelect,
        holdCommand: LayerCommandCode.layerEnable,
        deleteCommand: LayerCommandCode.layerDelete,
        clearCommand: LayerCommandCode.layerDeleteMulti,
        payload: { id, deviceSN: deviceSn, type: CommandCategory.layer },
      }),
    );
  return { objects, freeKeyCommand: LayerCommandCode.layerCreate };
}

/** The keys of the sources. One is lit while a selected layer shows it. */
export function listSourceKeys({ inputs = [], layers = [] }: Snapshot): ObjectKeys {
  const selectedLayers = layers.filter(({ selected }) => selected);
  const objects = inputs.map(
    ({ id, type, deviceSn, parentId, name, index, signal, overload, isBackup }): PlacedObject => {
      // An id is told apart only together with its device and type, so all three must agree. One
      // selected layer that shows the source is enough, on whichever screen it lies.
      const isShown = selectedLayers.some(
        (layer) => layer.deviceSn === deviceSn && layer.sourceType === type && layer.sourceId === id,
      );
      return {
        index,
        id,
        sourceType: type,
        label: name,
        light: isShown ? 'on' : 'off',
        notes: listNotes({ 'no signal': !signal, overload, backup: isBackup }),
        command: LayerCommandCode.inputSwitch,
        backupCommand: InputCommandCode.backupSwitch,
        payload: { id, deviceSN: deviceSn, type, parentId },
      };
    },
  );
  // There is no command for free keys here, so a key without a source does nothing.
  return { objects };
}

/** The keys of the presets. While SAVE is lit, they store the look instead of loading one. */
export function listPresetKeys({ presets = [], funcs = [] }: Snapshot): ObjectKeys {
  const isSaving = funcs.some(({ funcId, state }) => funcId === ConsoleKeyCode.save && state);
  const objects = presets.map(({ id, name, index, load }): PlacedObject => {
    // The load is a set of bits, so a preset can be in both regions at once. The light then shows
    // programme, while the notes name both PVW and PGM.
    const [PVW, PGM] = [load & RegionUsage.pvw, load & RegionUsage.pgm];
    return {
      index,
      id,
      label: name,
      light: PGM ? 'programme' : PVW ? 'preview' : 'off',
      notes: listNotes({ PVW, PGM }),
      command: isSaving ? PresetCommandCode.savePreset : PresetCommandCode.playPreset,
      deleteCommand: PresetCommandCode.deletePreset,
      clearCommand: PresetCommandCode.deleteAllPreset,
      payload: { id },
    };
  });
  // A free key stores a preset only while SAVE is lit. Otherwise it has no command, as there is
  // nothing to load.
  return { objects, freeKeyCommand: isSaving ? PresetCommandCode.savePreset : undefined };
}
