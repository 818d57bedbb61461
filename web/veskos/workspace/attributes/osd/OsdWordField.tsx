import { KitInput } from '../../../../kit/controls/textInputs';
import { useLiveState } from '../../../../kit/controls/useLiveState';
import { useUnsentNotice } from '../../../../kit/controls/useUnsentNotice';
import type { Setting } from '../../../../kit/form/setting';
import { OsdComponentType } from '../../../foundation/enums/layer';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { OsdComponent } from '../../../foundation/types/osd';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { isInTheWay } from '../../../layers/actions/isInTheWay';
import type { EditorLayer } from '../../../layers/editorTypes';
import { applyOsdTextChange } from '../../../layers/osd/applyOsdTextChange';

interface OsdWordFieldProps {
  layer: EditorLayer;
  component: OsdComponent;
  setting: Setting<EditorLayer, OsdComponent>;
  isDisabled: boolean;
}

/**
 * The words of a text. They go on air when the field is left, never letter by letter, and Escape gives them up. A take
 * that begins while somebody types only stops the typing: a disabled field would lose the focus without a word, and show
 * what was never sent.
 */
export function OsdWordField({ layer, component, setting, isDisabled }: OsdWordFieldProps) {
  const formatMessage = useFormatMessage();
  const { componentType, staticText, dynamicText } = component;
  const word = (componentType === OsdComponentType.text ? staticText : dynamicText)?.word ?? '';
  const [typed, live] = useLiveState<string | undefined>(undefined);
  useUnsentNotice(() => (live.get() === word ? undefined : live.get()));

  function commit(): void {
    const isAsBefore = typed === undefined || typed === word;
    // Words that cannot be sent now stay in the field.
    if (!isAsBefore && isInTheWay(setting.findObstacle(layer) as MessageId | undefined)) return;
    live.set(undefined);
    if (!isAsBefore) void setting.set([layer], (held) => applyOsdTextChange(held, { content: typed }));
  }

  return (
    <KitInput.TextArea
      className="osd-word"
      aria-label={formatMessage({ id: 'osd-text' })}
      autoSize={{ minRows: 2, maxRows: 6 }}
      value={typed ?? word}
      disabled={isDisabled && typed === undefined}
      readOnly={isDisabled}
      onChange={({ target }) => live.set(target.value)}
      onBlur={commit}
      onKeyDown={({ key, nativeEvent }) => {
        if (key === 'Escape' && !nativeEvent.isComposing) live.set(undefined);
      }}
    />
  );
}
