/*
 * Completes a desk's snapshot with the inputs and presets it lacks, by joining the bound key
 * positions with the state of the devices they name. The bindings pass one filter for habit,
 * project and visibility, then `toInput` and `toPreset` each pick their own kind and drop what the
 * device no longer lists. The added lists exist only in the returned copy, so they are worked out
 * again at each call.
 */
import { ConfigUseState } from '../../../../web/veskos/foundation/enums/deskConfig';
import { CommandCategory, RegionUsage } from '../../../../web/veskos/foundation/enums/keyArea';
import { OnOff } from '../../../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../../web/veskos/foundation/enums/source';
import type { PanelInputRecord, PanelPresetRecord } from '../../../../web/veskos/foundation/types/businessSnapshot';
import type { KeyPositionBinding } from '../../../../web/veskos/foundation/types/deskConfig';
import type { DeviceState, ServiceState } from '../../state';
import type { Desk } from '../sections';
import { findActiveConfig } from './panel';

/**
 * The desk with all that lies on its keys. A small console is told of no sources and presets, and finds those of its
 * switcher by the habit in use.
 */
export function withWholeSnapshot(desk: Desk, devices: ServiceState['devices']): Desk {
  const { businessSnapshot } = desk;
  const { screens, inputs, presets } = businessSnapshot;
  // An empty list counts as told and stays empty; only a missing one is filled in.
  if (!screens || (inputs && presets)) return desk;

  const config = findActiveConfig(desk);
  const habit = desk.habits.find(
    ({ configId, state }) => configId === config?.configID && state === ConfigUseState.used,
  );
  const bound = desk.keyPositions.flatMap((binding) => {
    const device = devices[binding.originId];
    const isOpen = binding.habitId === habit?.id && binding.projectId === device?.baseInfo.projectInfo.identify;
    return device && isOpen && !binding.hide ? [{ binding, device }] : [];
  });
  const whole = {
    ...businessSnapshot,
    inputs: inputs ?? bound.flatMap(({ binding, device }) => toInput(binding, device) ?? []),
    presets: presets ?? bound.flatMap(({ binding, device }) => toPreset(binding, device) ?? []),
  };
  // The copy is shallow and shares its panel with the desk. `pressKey` calls `getPanel` first,
  // since a panel created on the copy would be lost together with the page turned on it.
  return { ...desk, businessSnapshot: whole };
}

function toInput(binding: KeyPositionBinding, device: DeviceState): PanelInputRecord | undefined {
  if (binding.businessType !== CommandCategory.input) return undefined;
  // An id that is no number becomes NaN, which equals no id in the device's lists, so the binding
  // is dropped.
  const [id, type] = [Number(binding.businessId), binding.businessDetailType as LayerSourceType];
  const name = findSourceName(device, type, id);
  if (name === undefined) return undefined;
  const deviceSn = device.baseInfo.sn;
  return { id, type, deviceSn, name, index: binding.positions ?? [], signal: OnOff.on, overload: OnOff.off };
}

function findSourceName({ interfaceList, screenList, pictureList }: DeviceState, type: LayerSourceType, id: number) {
  if (type === LayerSourceType.input) return interfaceList.find((one) => one.interfaceId === id)?.general.name;
  if (type === LayerSourceType.PGM) return screenList.find((one) => one.screenId === id)?.name;
  return pictureList.find((one) => one.pictureId === id)?.general.name;
}

function toPreset(binding: KeyPositionBinding, device: DeviceState): PanelPresetRecord | undefined {
  const preset = device.presetList.find(({ serial }) => String(serial) === binding.businessId);
  // The serial alone is not enough: an input bound with id 3 also finds preset 3 above, and only
  // its type keeps it out.
  if (binding.businessType !== CommandCategory.preset || !preset) return undefined;
  const { originId, positions } = binding;
  return { id: preset.serial, name: preset.name, index: positions ?? [], load: RegionUsage.none, originId };
}
