import { Alert } from 'antd';
import { useContext, useEffect, useState } from 'react';
import { SelectWithSuffix } from '../../../../kit/controls/smallControls';
import { getDeviceModelDisplayName } from '../../../api/stores/deviceModelName';
import { nameCardsWithSerial } from '../../../device/cards/cardNames';
import { addVirtualDevice, deleteVirtualDevice } from '../../../device/project/virtualDevices';
import {
  changeVirtualCards,
  listVirtualModels,
  readVirtualSlots,
  type VirtualSlot,
} from '../../../device/project/virtualModels';
import type { ModelId } from '../../../foundation/enums/device';
import { LocaleContext } from '../../../foundation/instances/localeContext';
import { readDeviceXml } from '../../../foundation/stores/readDeviceSections';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { NAME_MAX_BYTES, TextField } from '../../../foundation/ui/TextField';
import type { DeviceDialogProps } from './deviceDialogs';
import { HomeDialog } from './HomeDialog';
import './virtualCards.css';

const CARDS_WIDTH_PX = 520;

export function AddVirtualDeviceDialog() {
  const formatMessage = useFormatMessage();
  const models = useRead(listVirtualModels, []);
  const [chosen, setChosen] = useState<ModelId>();
  const [name, setName] = useState('');
  const modelId = chosen ?? models?.[0];
  const nameLabel = formatMessage({ id: 'device-info-base-name' });
  const isMissing = models?.length === 0;
  const missingText = formatMessage({ id: 'virtual-device-no-program' });

  function findObstacle(): string | undefined {
    if (isMissing) return missingText;
    if (modelId === undefined) return formatMessage({ id: 'loading' });
    return name.trim() ? undefined : formatMessage({ id: 'common-input-required' }, { item: nameLabel });
  }
  return (
    <HomeDialog
      titleId="engineer-add-vis-device"
      obstacle={findObstacle()}
      act={async () => (modelId === undefined ? undefined : addVirtualDevice(modelId, name.trim()))}
    >
      {(submit) => (
        <>
          {isMissing && <Alert type="warning" showIcon title={missingText} />}
          <div className="field">
            <label htmlFor="virtual-model">{formatMessage({ id: 'virtual-device-model' })}</label>
            <SelectWithSuffix<ModelId>
              id="virtual-model"
              disabled={isMissing}
              value={modelId}
              options={models?.map((model) => ({ value: model, label: getDeviceModelDisplayName({ modelId: model }) }))}
              onChange={setChosen}
            />
          </div>
          <TextField
            id="virtual-name"
            label={nameLabel}
            takesFocus
            maxBytes={NAME_MAX_BYTES}
            value={name}
            onChange={setName}
            onEnter={submit}
          />
        </>
      )}
    </HomeDialog>
  );
}

/** The dialog that changes the cards of a virtual device, with a choice for each slot. */
export function ChangeVirtualCardsDialog({ device: { sn } }: DeviceDialogProps) {
  const formatMessage = useFormatMessage();
  const { locale } = useContext(LocaleContext);
  const slots = useRead(() => readVirtualSlots(sn, locale), [sn, locale]);
  const [changes, setChanges] = useState<Record<number, number>>({});
  const drafts = (slots ?? []).map((slot) => ({ ...slot, modelId: changes[slot.slotId] ?? slot.modelId }));
  const isFixed = slots?.length === 0;
  const noCards = formatMessage({ id: 'virtual-device-no-cards' });
  const obstacle = slots ? undefined : formatMessage({ id: 'loading' });
  return (
    <HomeDialog
      titleId="update-virtual-device-subcard"
      widthPx={CARDS_WIDTH_PX}
      obstacle={isFixed ? noCards : obstacle}
      act={async () => (slots ? changeVirtualCards(sn, drafts) : undefined)}
    >
      {isFixed && <p>{noCards}</p>}
      <div className="virtual-cards">
        {nameCardsWithSerial<VirtualSlot>(drafts, readDeviceXml(sn)).map(({ slotId, name, modelId, options }) => (
          <label key={slotId} htmlFor={`slot-${slotId}`}>
            <span>{name}</span>
            <SelectWithSuffix<number>
              id={`slot-${slotId}`}
              value={modelId}
              options={options.map((option) => ({ value: option.modelId, label: option.name }))}
              onChange={(model) => setChanges((old) => ({ ...old, [slotId]: model }))}
            />
          </label>
        ))}
      </div>
    </HomeDialog>
  );
}

export function DeleteVirtualDeviceDialog({ device: { sn, deviceName } }: DeviceDialogProps) {
  const formatMessage = useFormatMessage();
  return (
    <HomeDialog titleId="common-header-tips" okId="delete" isDangerous act={() => deleteVirtualDevice(sn)}>
      <p>{formatMessage({ id: 'delete-virtual-device-tips' })}</p>
      <p>
        <strong>{deviceName}</strong>
      </p>
    </HomeDialog>
  );
}

/** Reads what a dialog needs before it can offer anything. */
function useRead<Value>(read: () => Promise<Value>, about: readonly unknown[]): Value | undefined {
  const [value, setValue] = useState<Value>();
  useEffect(() => {
    let isWanted = true;
    void read().then((answer) => isWanted && setValue(answer));
    return () => {
      isWanted = false;
    };
  }, about);
  return value;
}
