import { useEffect, useId } from 'react';
import { KitInput } from '../../../../kit/controls/textInputs';
import { useProductionText } from '../runner/productionText';
import { useTestRun } from '../runner/testRunner';
import { followScanner } from './followScanner';

interface ScanFieldProps {
  name: string;
  label?: string;
  text: string;
  /**
   * Whether the number in the field has been taken over. The next scan then replaces it, wherever the cursor stands.
   */
  isTaken: boolean;
  isRefused?: boolean;
  onChange(text: string): void;
  onEnter(): void;
}

/** The field in which a scanner types the number on a label, and Enter after it. */
export function ScanField({ name, label = 'SN', text, isTaken, isRefused, onChange, onEnter }: ScanFieldProps) {
  const format = useProductionText();
  const id = useId();
  const isRunning = useTestRun((run) => run.isRunning);
  useEffect(() => followScanner(document.getElementById(id) as HTMLInputElement), [id]);
  return (
    <>
      <label htmlFor={id}>{label}</label>
      <KitInput
        id={id}
        name={name}
        autoFocus
        autoComplete="off"
        disabled={isRunning}
        placeholder={format({ id: 'production-scan-sn-tips' })}
        status={isRefused ? 'error' : undefined}
        value={text}
        onChange={({ target }) => onChange(target.value)}
        // A shortcut, such as that for copying, types nothing.
        onKeyDown={({ key, ctrlKey, metaKey }) => isTaken && key.length === 1 && !ctrlKey && !metaKey && onChange('')}
        onPressEnter={onEnter}
      />
    </>
  );
}
