import { KitInput } from '../../../../kit/controls/textInputs';
import { useTypedText } from '../../../../kit/controls/useTypedText';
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
 * The words of a text. They go on air when the field is left, never letter by letter, and Escape gives them up. Refused
 * ones stay for another try. A take that begins while somebody types only stops the typing: a disabled field would lose
 * the focus without a word, and show what was never sent.
 */
export function OsdWordField({ layer, component, setting, isDisabled }: OsdWordFieldProps) {
  const formatMessage = useFormatMessage();
  const { componentType, staticText, dynamicText } = component;
  const word = (componentType === OsdComponentType.text ? staticText : dynamicText)?.word ?? '';
  const { typed, flaw, field } = useTypedText<MessageId | 'refused'>({
    value: word,
    isVerbatim: true,
    take(content) {
      const obstacle = setting.findObstacle(layer) as MessageId | undefined;
      if (isInTheWay(obstacle)) return obstacle;
      return setting
        .set([layer], (held) => applyOsdTextChange(held, { content }))
        .then((isTaken) => (isTaken ? undefined : 'refused'));
    },
  });

  return (
    <KitInput.TextArea
      {...field}
      className="osd-word"
      status={flaw && 'error'}
      aria-label={formatMessage({ id: 'osd-text' })}
      autoSize={{ minRows: 2, maxRows: 6 }}
      disabled={isDisabled && typed === undefined}
      readOnly={isDisabled}
    />
  );
}
