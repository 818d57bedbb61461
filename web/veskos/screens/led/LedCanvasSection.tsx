import { useMemo } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SettingSection } from '../../../kit/form/SettingSection';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { screenCanvasInfo, topologySize } from '../../device/cabinets/ledCanvases';
import type { LedScreenShare } from '../../foundation/types/topology';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { canvasSizeSection, listCanvases, matchCanvasToCabinets, resetCanvasSize } from './canvasSize';

/** The size of the selected canvases, or of all canvases of these screens. */
export function LedCanvasSection({ shares }: { shares: readonly LedScreenShare[] }) {
  const formatMessage = useFormatMessage();
  const chosen = useLedScreenStore(({ currentCanvas }) => currentCanvas);
  const canvases = useMemo(
    () => listCanvases(shares).filter(({ sn, canvasID }) => chosen.size === 0 || chosen.get(sn)?.includes(canvasID)),
    [shares, chosen],
  );
  const covered = useMemo(() => {
    const snList = shares.map(({ sn }) => sn);
    const guids = [...new Set(shares.map(({ guid }) => guid))];
    return topologySize(guids.flatMap((guid) => screenCanvasInfo(shares, chosen, { guid, snList })));
  }, [shares, chosen]);
  if (canvases.length === 0) return null;
  return (
    <SettingSection section={canvasSizeSection} things={canvases}>
      <div className="fenn-field-row">
        <span className="fenn-field-label">{formatMessage({ id: 'wall-cabinets-cover' })}</span>
        <output>{`${covered.width} × ${covered.height}`}</output>
      </div>
      <div className="fenn-field-row">
        <KitButton size="small" onClick={() => void matchCanvasToCabinets(canvases)}>
          {formatMessage({ id: 'wall-canvas-match' })}
        </KitButton>
        <KitButton size="small" onClick={() => void resetCanvasSize(canvases)}>
          {formatMessage({ id: 'wall-canvas-reset' })}
        </KitButton>
      </div>
    </SettingSection>
  );
}
