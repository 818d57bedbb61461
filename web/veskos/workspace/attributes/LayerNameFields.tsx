import { MonitorSmartphone } from 'lucide-react';
import { useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import { InputByte } from '../../../kit/controls/textInputs';
import { useTypedText } from '../../../kit/controls/useTypedText';
import { useObstacle } from '../../../kit/form/useObstacle';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { colon } from '../../foundation/messages/colon';
import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { NAME_MAX_BYTES } from '../../foundation/ui/TextField';
import { nameLayer } from '../../layers/actions/layerRefs';
import { findLayerNumber, findSerialFlaw, nameSetting, serialSetting } from '../../layers/attributes/layerNames';
import type { EditorLayer } from '../../layers/editorTypes';
import { CameraDetailsButton } from '../ipCamera/CameraDetailsButton';
import type { LayerOffer } from './layerAttrTabs';
import { useSelectedLayers } from './useSelectedLayers';

const READ_FIELDS = ['sn', 'layerId', 'layerIdObj', 'serial', 'general', 'isLock', 'enable', 'source'] as const;

/** The number and the name of the only selected layer. */
export function LayerNameFields({ offer }: { offer: LayerOffer }) {
  const [layer, ...others] = useSelectedLayers(READ_FIELDS);
  if (!layer || others.length > 0) return null;
  const key = nameLayer(layer);
  const { support, editable } = offer.layerSerialNumberFeature;
  const number = findLayerNumber(layer);
  return (
    <div className="name-fields">
      {support && number && <LayerSerialInput key={key} layer={layer} number={number} isEditable={editable} />}
      {offer.isSupportName && <LayerNameField key={`${key} name`} layer={layer} />}
      <RemoteControl key={`${key} remote`} layer={layer} />
      <CameraDetailsButton key={`${key} camera ${layer.source.general.sourceId}`} layer={layer} />
    </div>
  );
}

/** The button for a source that is a computer which can be controlled from here. It tells the computer's address. */
function RemoteControl({ layer }: { layer: EditorLayer }) {
  const formatMessage = useFormatMessage();
  const [askedIp, setAskedIp] = useState<string>();
  const { sourceId, sourceType } = layer.source.general;
  const input = readDeviceInterfaceList(layer.sn).find(({ interfaceId }) => interfaceId === sourceId);
  if (sourceType !== LayerSourceType.input || input?.reverseControl?.enable !== OnOff.on) return null;
  const { ip } = input.reverseControl;

  return (
    <div className="remote-control">
      <KitButton size="small" icon={<MonitorSmartphone size={16} aria-hidden />} onClick={() => setAskedIp(ip)}>
        {formatMessage({ id: 'remote-ctl' })}
      </KitButton>
      {/* The address is only shown while the layer still has the source that was asked about. */}
      {askedIp === ip && (
        <output title={input.general.name}>
          {input.general.name}
          {colon()}
          {ip}
        </output>
      )}
    </div>
  );
}

const MOST_SERIAL = 999;

interface LayerSerialInputProps {
  layer: EditorLayer;
  number: number;
  isEditable: boolean;
}

/** The field for a layer's number. A wrong one stays in the field, with the reason, until Escape gives it up. */
function LayerSerialInput({ layer, number, isEditable }: LayerSerialInputProps) {
  const formatMessage = useFormatMessage();
  // The number that was typed last, until the layer has it, and what is wrong with it.
  const [typed, setTyped] = useState<{ serial: number; flaw: MessageId | undefined }>();
  const obstacle = useObstacle(serialSetting, layer);
  const label = formatMessage({ id: 'layer-number' });

  async function onComplete(serial: number): Promise<void> {
    // The field was left without a change.
    if (serial === number) return setTyped(undefined);
    const entry = { serial, flaw: findSerialFlaw(layer, serial) };
    setTyped(entry);
    if (entry.flaw) return;
    // If the layer refuses the number, which is told, the field shows the old one again.
    await serialSetting.set([layer], () => serial);
    setTyped((now) => (now === entry ? undefined : now));
  }

  return (
    <div className="field">
      <KitInputNumber
        aria-label={label}
        prefix="#"
        min={1}
        max={MOST_SERIAL}
        precision={0}
        status={typed?.flaw ? 'error' : undefined}
        value={typed?.serial ?? number}
        disabled={!isEditable || obstacle !== undefined}
        onComplete={(serial) => void onComplete(Number(serial))}
        onKeyDown={({ key }) => key === 'Escape' && setTyped(undefined)}
        onKeyUp={({ key, target }) => {
          // Enter has left the field. A wrong number keeps the focus, as Escape could not give it up otherwise.
          const field = target as HTMLInputElement;
          if (key === 'Enter' && findSerialFlaw(layer, Number(field.value))) field.focus();
        }}
      />
      {typed?.flaw && <span className="flaw">{formatMessage({ id: typed.flaw })}</span>}
    </div>
  );
}

/**
 * The field for a layer's name. Enter or leaving the field saves it, Escape gives it up. A refused name stays, with the
 * reason.
 */
function LayerNameField({ layer }: { layer: EditorLayer }) {
  const formatMessage = useFormatMessage();
  const obstacle = useObstacle(nameSetting, layer);
  const { flaw, field } = useTypedText<MessageId>({
    value: layer.general.name,
    isDisabled: obstacle !== undefined,
    take(name) {
      if (!name) return 'confit-name-empty-error';
      return nameSetting
        .set([layer], (general) => ({ ...general, name }))
        .then((isTaken) => (isTaken ? undefined : 'layer-name-refused'));
    },
  });
  return (
    <div className="field">
      <InputByte
        {...field}
        aria-label={formatMessage({ id: 'layer-name' })}
        isTrim={false}
        maxLength={NAME_MAX_BYTES}
        status={flaw ? 'error' : undefined}
      />
      {flaw && <span className="flaw">{formatMessage({ id: flaw })}</span>}
    </div>
  );
}
