import { SettingSection } from '../../../kit/form/SettingSection';
import { useObstacle } from '../../../kit/form/useObstacle';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { MessageId } from '../../foundation/messages/lookup';
import { endColourPick } from '../../layers/attributes/openColourPick';
import { KeyColourPicker } from '../live/KeyColourPicker';
import {
  beginInputPick,
  cancelInputPick,
  inputKeyingSection,
  isKeyable,
  type KeyableInput,
  pickInputColour,
  resetInputKeying,
} from './inputKeying';

/** Which part of an input's picture is made transparent. */
export function KeyingTab({ record }: { record: DeviceInterface }) {
  if (!isKeyable(record)) return null;
  return (
    <SettingSection
      section={inputKeyingSection}
      things={[record]}
      // A pick belongs to its kind of key, and ends with it.
      above={<InputColourPicker key={record.cutout.type} record={record} />}
      onReset={() => void resetInputKeying(record)}
    />
  );
}

function InputColourPicker({ record }: { record: KeyableInput }) {
  const { sn, interfaceId, actualThumbTiming } = record;
  const { width, height } = actualThumbTiming;
  const obstacle = useObstacle(inputKeyingSection.setting, record) as MessageId | undefined;
  const picture = width &&
    height && {
      sn,
      source: { sourceId: interfaceId, sourceType: LayerSourceType.input },
      whole: { width, height },
      area: { x: 0, y: 0, width, height },
    };
  return (
    <KeyColourPicker
      picture={picture || undefined}
      obstacle={obstacle}
      isKeyed={record.cutout.enable === OnOff.on}
      onBegin={(stop) => beginInputPick(record, stop)}
      onPick={(point, signal) => pickInputColour(record, point, signal)}
      onCancel={() => void cancelInputPick(record)}
      onEnd={endColourPick}
    />
  );
}
