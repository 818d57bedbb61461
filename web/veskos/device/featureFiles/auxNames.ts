import { ScreenType } from '../../foundation/enums/screen';
import type { FormatMessage, MessageId } from '../../foundation/messages/lookup';

type ModelKey = number | string | undefined;

/** The names by model id. The console's feature file gives them. @owner page */
export const customAuxNames = new Map<string, string>();

export function applyAuxAlias(text: string, modelId: ModelKey): string {
  const name = customAuxNames.get(String(modelId ?? ''));
  return name ? text.replace(/\b(Aux|AUX)\b/g, () => name) : text;
}

export const formatAuxMessage = (formatMessage: FormatMessage, id: MessageId, modelId: ModelKey): string =>
  formatMessage({ id }, { auxName: applyAuxAlias('AUX', modelId) });

/** Whether a screen has a name of its own for what others call AUX. */
export const hasCustomAuxName = (
  screen: { sn?: string; screenIdObj?: { type: ScreenType } },
  modelId: ModelKey,
): boolean =>
  Boolean(screen.sn && modelId) &&
  screen.screenIdObj?.type === ScreenType.AUX &&
  applyAuxAlias('AUX', modelId) !== 'AUX';
