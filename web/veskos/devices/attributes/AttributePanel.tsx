import type { ReactNode } from 'react';
import { useDeviceDataStore } from '../../api/stores/deviceData';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { FoldButton } from '../../foundation/ui/SidePanel';
import { useTapSequence } from '../home/controls/useTapSequence';
import { lastDeviceClickAtom } from './deviceClick';
import { toggleDeveloperMode, useOptSwitch } from './optSwitch';

/** The frame of every panel in the attribute area. Five quick taps on its title show settings for developers. */
export function AttributePanel({ title, note, children }: { title: string; note?: ReactNode; children: ReactNode }) {
  const tap = useTapSequence({ onTargetReached: toggleDeveloperMode });
  const { isDeveloperMode } = useOptSwitch();
  const formatMessage = useFormatMessage();
  const sn = useDeviceDataStore(({ selectDeviceKey }) => selectDeviceKey);
  // The last click may have been on another device.
  const isChosen = useAtomValue(lastDeviceClickAtom)?.payload.sn === sn;
  const noteAndMark = (
    <>
      {note} {isDeveloperMode && <abbr className="tag">DEV</abbr>}
    </>
  );
  return (
    <PanelSection
      className="attribute-panel"
      title={title}
      note={noteAndMark}
      onTitleClick={tap}
      tools={
        <>
          {isChosen && (
            <IconButton
              icon="icon-close-line"
              label={formatMessage({ id: 'device-attributes-close' })}
              onClick={() => lastDeviceClickAtom.set(undefined)}
            />
          )}
          <FoldButton />
        </>
      }
    >
      {children}
    </PanelSection>
  );
}
