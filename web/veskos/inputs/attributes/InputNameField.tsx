import { useRef, useState } from 'react';
import { useKitMessage } from '../../../kit/config/useKitMessage';
import { KitInput } from '../../../kit/controls/textInputs';
import { useObstacle } from '../../../kit/form/useObstacle';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { inputNameSetting, renameInput } from './renameInput';

const MOST_CHARACTERS = 32;

interface InputNameFieldProps {
  record: DeviceInterface;
  /** A remark after the label. */
  note?: string;
  mostCharacters?: number;
  /** Whether the device lets no one name this connector. */
  isReadOnly?: boolean;
}

/**
 * The field for the name of a connector. Leaving it saves the name. Escape brings the old one back, and so does a name
 * that is taken.
 */
export function InputNameField(props: InputNameFieldProps) {
  const { record, note = '', mostCharacters = MOST_CHARACTERS, isReadOnly = false } = props;
  const formatMessage = useFormatMessage();
  const message = useKitMessage();
  const [typed, setTyped] = useState<string>();
  /** Whether the device is being asked if the name is free. A second name must not be overtaken by the first. */
  const [isAsking, setAsking] = useState(false);
  const isGivenUp = useRef(false);
  const { general } = record;
  const obstacle = useObstacle(inputNameSetting, record);

  async function finish(field: HTMLInputElement): Promise<void> {
    const name = typed?.trim();
    const isNew = !isGivenUp.current && name && name !== general.name;
    isGivenUp.current = false;
    if (isAsking) return;
    if (!isNew) {
      setTyped(undefined);
      return;
    }
    setAsking(true);
    const isTaken = !(await renameInput(record, name));
    setAsking(false);
    setTyped(undefined);
    if (isTaken) field.focus();
  }

  return (
    <div className="input-name">
      <label htmlFor="input-attr-name">
        {formatMessage({ id: 'device-attribute-interfaceName' })} {note}
      </label>
      {general.name && !isReadOnly ? (
        <KitInput
          id="input-attr-name"
          maxLength={mostCharacters}
          value={typed ?? general.name}
          readOnly={isAsking}
          disabled={obstacle !== undefined}
          title={obstacle && message(obstacle)}
          onFocus={({ target }) => target.select()}
          onChange={({ target }) => setTyped(target.value)}
          onBlur={({ currentTarget }) => void finish(currentTarget)}
          onKeyDown={({ key, currentTarget, nativeEvent }) => {
            if (nativeEvent.isComposing || (key !== 'Escape' && key !== 'Enter')) return;
            isGivenUp.current = key === 'Escape';
            currentTarget.blur();
          }}
        />
      ) : (
        general.name || '--'
      )}
    </div>
  );
}
