/*
 * Shows the text fields of the kit: plain ones, ones limited in bytes, and ones for panels. The
 * plain fields keep their own text. The limited ones go through `OwnedText`, which holds the text
 * for them, takes it over when the field is left, and reports it.
 */
import { useState } from 'react';
import {
  InputByte,
  type InputByteProps,
  InputPassword,
  KitInput,
  type KitInputProps,
  PanelInputByte,
} from '../../controls/textInputs';
import { SIZES } from '../choices';
import { Shelf, Specimen, useReports } from '../Specimen';

/**
 * The sizes are added as further entries, so a size named 'small' appears under the label 'small
 * text'.
 */
const PLAIN: Record<string, KitInputProps> = {
  empty: { placeholder: 'Search sources' },
  'text, refused': { defaultValue: 'Main wall', status: 'error' },
  'text, off': { defaultValue: 'Main wall', disabled: true },
  ...Object.fromEntries(SIZES.map((size) => [`${size} text`, { size, defaultValue: 'Main wall' }])),
};

/**
 * 'several lines' shows why bytes differ from characters: in UTF-8 its text takes 7 + 1 + 2 × 3 =
 * 14 bytes, but it has only 10 characters.
 */
const LIMITED: Record<string, InputByteProps> = {
  'ten bytes': { value: 'Wall', maxLength: 10 },
  'no slashes or quotes': { value: 'Opening', regular: [/[/\\'"]/g] },
  required: { value: 'Keynote', required: true, errorTips: 'A preset needs a name.', select: true },
  'mixed text': { value: 'Camera 1', mixed: true },
  'limited password': { value: 'secret', type: 'password', maxLength: 16 },
  'several lines': { value: 'Welcome\n欢迎', type: 'textArea', maxLength: 60, supportMultiline: true },
  'limited, off': { value: 'Wall', disabled: true },
};

/**
 * 'mixed name' has no value at first, so its held text is undefined until the field is left.
 */
const PANEL: Record<string, InputByteProps> = {
  name: { value: 'Layer 1', maxLength: 12, required: true },
  'mixed name': { mixed: true, maxLength: 12 },
};

export default function TextInputs() {
  return (
    <>
      <Shelf title="Text field">
        {Object.entries(PLAIN).map(([label, props]) => (
          <Specimen key={label} label={label} widthPx={200}>
            <KitInput aria-label={label} {...props} />
          </Specimen>
        ))}
        <Specimen label="password" widthPx={200}>
          <InputPassword aria-label="password" defaultValue="secret" />
        </Specimen>
      </Shelf>
      <Shelf title="Limited in bytes">
        {Object.entries(LIMITED).map(([label, props]) => (
          <OwnedText key={label} label={label} Field={InputByte} {...props} />
        ))}
      </Shelf>
      <Shelf title="Limited in width, for panels">
        {Object.entries(PANEL).map(([label, props]) => (
          <OwnedText key={label} label={label} Field={PanelInputByte} {...props} />
        ))}
      </Shelf>
    </>
  );
}

/** A text field whose text is taken when it is left, as in a panel. */
function OwnedText({ label, Field, ...props }: InputByteProps & { label: string; Field: typeof InputByte }) {
  const [report, output] = useReports();
  // Overrides the props of the same names, as it is spread after them. The props themselves only
  // supply the start.
  const [held, setHeld] = useState({ value: props.value, mixed: props.mixed });
  return (
    <Specimen label={label} widthPx={200}>
      <Field
        {...props}
        {...held}
        aria-label={label}
        onBlur={({ target: { value } }) => {
          // Leaving the field ends the mixed state together with taking the text.
          setHeld({ value, mixed: false });
          // A password is reported only as 'taken', so that its text does not appear on the page.
          report(props.type === 'password' ? 'taken' : value);
        }}
      />
      {output}
    </Specimen>
  );
}
