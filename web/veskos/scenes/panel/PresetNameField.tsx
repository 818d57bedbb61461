import type { ComponentProps } from 'react';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { NAME_MAX_BYTES, TextField } from '../../foundation/ui/TextField';

type PresetNameFieldProps = Pick<ComponentProps<typeof TextField>, 'value' | 'flaw' | 'onChange' | 'onEnter'>;

export function PresetNameField(props: PresetNameFieldProps) {
  const label = useFormatMessage()({ id: 'preset-name' });
  return <TextField id="preset-name" label={label} maxBytes={NAME_MAX_BYTES} takesFocus {...props} />;
}
