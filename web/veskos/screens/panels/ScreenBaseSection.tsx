import { useEffect, useState } from 'react';
import { getFlexScreenName } from '../../device/featureFiles/deviceFeatures';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import type { ModelId } from '../../foundation/enums/device';
import { ScreenType } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { describeOutputTiming } from '../allocation/outputTiming';
import { getSuperScreenTextIds } from '../lifecycle/screenNames';
import { formatScreenSize, formatScreenType } from '../list/describeScreen';

/** Gives what this model calls its flexible screens. Nothing when it has none. */
function useFlexScreenName(modelId: ModelId | undefined): string | undefined {
  const [found, setFound] = useState<{ modelId: ModelId; name: string | null }>();
  useEffect(() => {
    let isGone = false;
    if (modelId) void getFlexScreenName(modelId).then((name) => isGone || setFound({ modelId, name }));
    return () => {
      isGone = true;
    };
  }, [modelId]);
  return (found?.modelId === modelId && found?.name) || undefined;
}

export function ScreenBaseSection({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const { isSuperScreen, type, mosaic } = screen;
  // The timing is read from the interfaces, so the section follows them.
  useDeviceStoresByKey(screen.snList, DeviceStoreKey.interfaceList);
  const timing = type === ScreenType.LED ? undefined : describeOutputTiming(mosaic.outputs);
  const modelId = readDeviceBaseInfo(screen.sn)?.modelId;
  const typeName = isSuperScreen
    ? formatMessage({ id: getSuperScreenTextIds().name })
    : formatScreenType(type, modelId);
  const flexName = useFlexScreenName(isSuperScreen ? undefined : modelId);
  const fact = (id: MessageId, value: string | number) => (
    <div>
      <dt>{formatMessage({ id })}</dt>
      <dd>{value}</dd>
    </div>
  );
  return (
    <section>
      <dl>
        {fact('screen-attribute-category', [typeName, flexName].filter(Boolean).join(' · '))}
        {!isSuperScreen && fact('screen-attribute-montage-size', formatScreenSize(screen))}
        {type !== ScreenType.LED && fact('screen-attribute-output-nums', mosaic.outputs.length)}
        {timing && fact('device-attribute-outResolution', timing.resolution)}
        {timing && fact('production-genlock-frame-rate', timing.frameRate)}
      </dl>
    </section>
  );
}
