import { useEffect, useEffectEvent, useState } from 'react';
import { toast } from '../../../kit/toast/toast';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';

/**
 * Gives the objects that can be laid on keys. It also tells when the project gets one that this habit does not place
 * itself.
 */
export function useBindingBusinessData() {
  const lists = useConsoleConfigStore();
  const isDefault = lists.selectedHabitConfig?.defaultHabit ?? false;
  useNotice(
    'new-screen',
    useBizModelStore(({ createScreen }) => createScreen),
    !isDefault,
  );
  useNotice(
    'new-preset',
    useBizModelStore(({ createPreset }) => createPreset),
    true,
  );
  const { screenListModel, inputListModel, presetListModel, inputSourceMapModel } = lists;
  return { businessData: { screenListModel, inputListModel, presetListModel }, inputSourceMapModel, isDefault };
}

function useNotice(id: MessageId, created: object | undefined, isWanted: boolean): void {
  const formatMessage = useFormatMessage();
  const [known] = useState(created);
  const tell = useEffectEvent((text: string) => isWanted && toast.info(text));
  useEffect(() => {
    if (created && created !== known) tell(formatMessage({ id }));
  }, [created, known, formatMessage, id]);
}
