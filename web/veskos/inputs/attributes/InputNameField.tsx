import type { InputRef } from 'antd';
import { useRef } from 'react';
import { useKitMessage } from '../../../kit/config/useKitMessage';
import { KitInput } from '../../../kit/controls/textInputs';
import { useTypedText } from '../../../kit/controls/useTypedText';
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
  const { general } = record;
  const obstacle = useObstacle(inputNameSetting, record);
  const input = useRef<InputRef>(null);
  const { field, isWaiting } = useTypedText({
    value: general.name,
    isDisabled: obstacle !== undefined,
    async take(name) {
      if (name && !(await renameInput(record, name))) input.current?.focus();
      return undefined;
    },
  });

  return (
    <div className="input-name">
      <label htmlFor="input-attr-name">
        {formatMessage({ id: 'device-attribute-interfaceName' })} {note}
      </label>
      {general.name && !isReadOnly ? (
        <KitInput
          {...field}
          ref={input}
          id="input-attr-name"
          maxLength={mostCharacters}
          // A second name must not be overtaken by the first, for which the device is being asked.
          readOnly={isWaiting}
          title={obstacle && message(obstacle)}
          onFocus={({ target }) => target.select()}
        />
      ) : (
        general.name || '--'
      )}
    </div>
  );
}
