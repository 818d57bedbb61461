import { memo, useEffect } from 'react';
import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { rereadSection } from '../../device/reread/rereadSection';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { LedScreenShare } from '../../foundation/types/topology';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import {
  cabinetDisplaySection,
  cabinetLightSection,
  cabinetNoCableSection,
  cabinetSoftStartSection,
  cabinetTestPatternSection,
} from './cabinetSettings';
import { hasScreenCabinets } from './ledShares';
import { useTargetCabinets } from './useTargetCabinets';

/** How the selected cabinets behave, or all cabinets of these screens. Thousands take a moment to compare. */
export const CabinetSettings = memo(function CabinetSettings({ shares }: { shares: readonly LedScreenShare[] }) {
  const formatMessage = useFormatMessage();
  const cabinets = useTargetCabinets(shares);
  const devices = [...new Set(shares.map(({ sn }) => sn))].join();
  // No report tells of a test pattern that another console has put on cabinets. Unseen, it could not be taken off here.
  useEffect(() => {
    for (const { sn } of shares) void rereadSection(sn, DeviceStoreKey.cabinetList);
  }, [devices]);
  return (
    <FoldingSection titleId="screen-led-cabinet-setting">
      {cabinets.length === 0 ? (
        <p className="quiet">
          {formatMessage({ id: hasScreenCabinets(shares) ? 'wall-only-places' : 'led-screen-no-cabinet-tips' })}
        </p>
      ) : (
        <>
          <SectionRows section={cabinetDisplaySection} things={cabinets} />
          <SectionRows section={cabinetLightSection} things={cabinets} />
          <SectionRows section={cabinetSoftStartSection} things={cabinets} />
          <SectionRows section={cabinetTestPatternSection} things={cabinets} />
          <SectionRows section={cabinetNoCableSection} things={cabinets} />
        </>
      )}
    </FoldingSection>
  );
});
