import { formatAuxMessage } from '../../device/featureFiles/auxNames';
import type { ModelId } from '../../foundation/enums/device';
import { ScreenType } from '../../foundation/enums/screen';
import { formatMessage } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { formatSize } from '../../foundation/utils/formatTiming';

const KIND_TAGS: Readonly<Partial<Record<ScreenType, string>>> = {
  [ScreenType.AUX]: 'AUX',
  [ScreenType.MVR]: 'MVR',
  [ScreenType.LED]: 'LED',
};

/** Gives the text that marks the type of a screen. An ordinary screen has none. */
export const getScreenKindTag = (type: ScreenType) => KIND_TAGS[type];

/** Gives the name of a screen's type. Some models of devices have their own name for AUX screens. */
export function formatScreenType(type: ScreenType, modelId: ModelId | undefined): string {
  if (type === ScreenType.null || type === ScreenType.superScreen) return '';
  return formatAuxMessage(formatMessage, `screen-attr-screen-type-${type}`, modelId);
}

export function formatScreenSize({ mosaic, type }: Pick<ScreenRecord, 'mosaic' | 'type'>): string {
  // An LED screen has canvases in place of outputs.
  const unknown = type === ScreenType.LED ? 'N/A' : formatMessage({ id: 'screen-list-no-outputs' });
  return formatSize(mosaic.window) || unknown;
}

/**
 * Gives one line that tells a screen from the others. A super screen has no size of its own, so its members are named.
 */
export function describeScreen(screen: ScreenRecord): string {
  const { type, snList, normalScreenList } = screen;
  if (normalScreenList) return normalScreenList.map(({ name }) => name).join(', ');
  const shared = snList.length > 1 && formatMessage({ id: 'device-home-shared-screen' }, { count: snList.length });
  return [getScreenKindTag(type), formatScreenSize(screen), shared].filter(Boolean).join(' · ');
}
