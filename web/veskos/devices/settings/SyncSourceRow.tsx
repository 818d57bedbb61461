import { useMemo } from 'react';
import { useHand } from '../../../kit/form/useHand';
import { listGenlockOptions } from '../../device/capabilities/genlockFeatures';
import { getOnlineConnectorsOfType } from '../../device/cards/subcardConnectors';
import { InterfaceCategory } from '../../foundation/enums/interface';
import { GenlockSourceKind } from '../../foundation/enums/synchronisation';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { type InputSlot, listInputSlots } from '../../inputs/sources/inputSlotList';
import { useGenlockSummary } from '../home/condition/genlockSummary';
import {
  buildGenlockSourceOptions,
  fromSourceValue,
  groupSourceOptions,
  SYNC_FRAME_RATES,
  toInterfaceValue,
} from '../uniformControl/genlockSourceOptions';
import { UniformSourceSelect } from '../uniformControl/UniformSourceSelect';
import { changeGenlock, genlockSetting } from './genlockSetting';

/** The entry for a device that follows nothing although its model does not offer that as a choice. */
const FREE = { name: 'device-info-genlock-option_close', type: GenlockSourceKind.off };

/**
 * Lists the inputs that give a beat. One that is gone gives none. The chosen one is listed all the same, so that the
 * page can name it.
 */
function listSyncInputs(sn: string, chosenId: number | undefined): InputSlot[] {
  const online = new Set(getOnlineConnectorsOfType(sn, InterfaceCategory.Input).map(({ interfaceId }) => interfaceId));
  return listInputSlots(sn).filter(({ interfaceId }) => interfaceId === chosenId || online.has(interfaceId));
}

/** The choice of what a device takes its beat from. Draws nothing for one that does so screen by screen only. */
export function SyncSourceRow({ sn, className = 'fenn-field-row' }: { sn: string; className?: string }) {
  const formatMessage = useFormatMessage();
  const summary = useGenlockSummary(sn);
  const info = useDeviceSection(sn, DeviceStoreKey.genlockInfo);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const interfaces = useDeviceSection(sn, DeviceStoreKey.interfaceList);
  const cards = useDeviceSection(sn, DeviceStoreKey.subcardList);
  const modelId = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.modelId);
  const things = useMemo(() => (info ? [{ ...info, sn }] : []), [info, sn]);
  const hand = useHand(genlockSetting, things);
  const options = useMemo(() => {
    if (modelId === undefined || !interfaces) return [];
    return buildGenlockSourceOptions({
      genlockConfig: { optionList: listGenlockOptions(modelId, description) },
      deviceInfo: { sn, modelId, genlockInfo: info },
      sourceList: listSyncInputs(sn, info?.genlock.interfaceId),
    });
  }, [sn, modelId, interfaces, cards, info, description]);
  const [thing] = things;
  if (!summary || !thing) return null;

  const { type, interfaceId = -1 } = thing.genlock;
  const value = type === GenlockSourceKind.interface ? toInterfaceValue(interfaceId) : String(type);
  const obstacle = genlockSetting.findObstacle(thing) as MessageId | undefined;
  const label = formatMessage({ id: 'device-info-genlock-label_source' });
  return (
    <div className={className} data-field="sync-source" data-kind="select">
      <span className="fenn-field-label">{label}</span>
      <UniformSourceSelect
        label={label}
        sourceValue={value}
        sourceInfo={
          options.find((option) => option.value === value) ?? (type === GenlockSourceKind.off ? FREE : undefined)
        }
        sourceOptionList={options}
        groupedSourceOptions={groupSourceOptions(options)}
        disabled={obstacle !== undefined}
        title={obstacle && formatMessage({ id: obstacle })}
        onChangeSource={(next) =>
          void hand.set((current) => changeGenlock(current, fromSourceValue(next), SYNC_FRAME_RATES))
        }
      />
    </div>
  );
}
