import { useState } from 'react';
import { toggleEntry } from '../../../../common/toggleEntry';
import { SectionRows } from '../../../../kit/form/SectionRows';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { backgroundColourSection } from '../../../layers/attributes/backgroundSettings';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { findActiveBackground } from '../../../layers/lookups/findActiveBackground';
import { DeviceFold } from '../DeviceFold';

/**
 * The plain colour of the activated screen's background. Each device of the screen has a group, but all groups show and
 * change the colour of the first device, which passes it on to the others.
 */
export function SolidBkgPanel() {
  const formatMessage = useFormatMessage();
  const snList = useEditorStore(({ activatedScreenData }) => activatedScreenData?.snList);
  const layer = useEditorStore(findActiveBackground);
  const [foldedSns, setFoldedSns] = useState<readonly string[]>([]);

  const toggle = (sn: string) => setFoldedSns(toggleEntry(foldedSns, sn));

  return (
    <div className="solid-bkg-panel">
      {snList?.map((sn) => (
        <DeviceFold key={sn} sn={sn} isOpen={!foldedSns.includes(sn)} onToggle={() => toggle(sn)}>
          {() =>
            layer ? (
              <SectionRows section={backgroundColourSection} things={[layer]} />
            ) : (
              <p>{formatMessage({ id: 'background-none' })}</p>
            )
          }
        </DeviceFold>
      ))}
    </div>
  );
}
