import { useEffect, useRef, useState } from 'react';
import { OpaqueColorPicker } from '../../../../kit/controls/colorPicker';
import { tellRefusal } from '../../../api/changes/tellRefusal';
import { DisplayModeKind } from '../../../foundation/enums/cabinets';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../../foundation/ui/PanelRadioTabs';
import type { WallCanvas } from '../diagram/wallScene';
import { createDisplayMode, type DisplayChoice } from './correctionActions';

const MODES = [DisplayModeKind.normal, DisplayModeKind.color];
const MODE_LABELS = ['led-cabinet-test-screen-normal', 'led-screen-attr-color'] as const;
const GREY = { R: 128, G: 128, B: 128 };

/** What the screen shows while it is corrected. Leaving the view shows the programme again. */
export function DisplayModeSection({ guid, canvases }: { guid: string; canvases: readonly WallCanvas[] }) {
  const formatMessage = useFormatMessage();
  const [choice, setChoice] = useState<Required<DisplayChoice>>({ type: DisplayModeKind.normal, color: GREY });
  const latestCanvases = useRef(canvases);
  latestCanvases.current = canvases;
  const [mode] = useState(() => createDisplayMode(guid, () => latestCanvases.current));
  useEffect(() => {
    // The operator has left the view, so a toast tells of a wall that still shows a colour.
    const restore = () => void mode.restore().then((failure) => failure && tellRefusal('', failure));
    window.addEventListener('pagehide', restore);
    return () => {
      window.removeEventListener('pagehide', restore);
      restore();
    };
  }, [mode]);

  async function choose(change: Partial<DisplayChoice>): Promise<void> {
    const next = { ...choice, ...change };
    setChoice(next);
    const failure = await mode.chooseDisplayMode(next);
    if (!failure) return;
    tellRefusal('', failure);
    setChoice(({ color }) => ({ type: mode.readSent(), color }));
  }

  return (
    <section className="display-mode" aria-label={formatMessage({ id: 'wall-correction-display' })}>
      <h3>{formatMessage({ id: 'wall-correction-display' })}</h3>
      <PanelRadioTabs
        tabArray={MODE_LABELS}
        clickedIndex={MODES.indexOf(choice.type)}
        onClick={(index) => choose({ type: MODES[index] })}
      />
      {choice.type === DisplayModeKind.color && (
        <OpaqueColorPicker
          aria-label={formatMessage({ id: 'led-screen-attr-color' })}
          value={choice.color}
          onChange={(color) => choose({ color })}
        />
      )}
    </section>
  );
}
