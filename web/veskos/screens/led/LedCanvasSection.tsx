import { useMemo } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SettingSection } from '../../../kit/form/SettingSection';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { screenCanvasInfo, topologySize } from '../../device/cabinets/ledCanvases';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { LedScreenShare } from '../../foundation/types/topology';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { EMPTY_VALUE_TEXT } from '../../foundation/utils/emptyValue';
import { formatSize } from '../../foundation/utils/formatTiming';
import { useScreenStore } from '../stores/screenStore';
import {
  findCanvasSizeObstacle,
  listCanvases,
  matchCanvasToCabinets,
  resetCanvasSize,
  toCanvasSizeSection,
} from './canvasSize';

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
  // The state of the devices, and the lock and mode of the wall may stand in the way of a change.
  const snList = useMemo(() => shares.map(({ sn }) => sn), [shares]);
  useDeviceStoresByKey(snList, DeviceStoreKey.baseInfo);
  useScreenStore(({ allScreen }) => allScreen);
  const first = canvases[0]?.canvasSize;
  const section = useMemo(() => first && toCanvasSizeSection(first, canvases), [first, canvases]);
  if (!section) return null;
  const obstacleId = findCanvasSizeObstacle(canvases);
  const barred = { disabled: Boolean(obstacleId), title: obstacleId && formatMessage({ id: obstacleId }) };
  return (
    <SettingSection section={section} things={canvases}>
      <div className="fenn-field-row">
        <span className="fenn-field-label">{formatMessage({ id: 'wall-cabinets-cover' })}</span>
        <output>{formatSize(covered) || EMPTY_VALUE_TEXT}</output>
      </div>
      <div className="fenn-field-row">
        <KitButton size="small" {...barred} onClick={() => void matchCanvasToCabinets(canvases)}>
          {formatMessage({ id: 'wall-canvas-match' })}
        </KitButton>
        <KitButton size="small" {...barred} onClick={() => void resetCanvasSize(canvases)}>
          {formatMessage({ id: 'wall-canvas-reset' })}
        </KitButton>
      </div>
    </SettingSection>
  );
}
