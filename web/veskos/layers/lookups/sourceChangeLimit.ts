import { OnOff } from '../../foundation/enums/screen';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import type { EditorLayer } from '../editorTypes';

/** Says which functions of a layer keep it from showing another kind of source. Gives nothing when none is on. */
export function getSourceChangeLimitText({ cutFill, border, shadow }: EditorLayer): string | undefined {
  const functions: [isOn: OnOff, name: MessageId][] = [
    [cutFill.enable, 'layer-attr-cutfill'],
    [border.enable, 'layer-attr-border'],
    [shadow.general.enable, 'layer-shadow'],
  ];
  const names = functions.flatMap(([isOn, id]) => (isOn === OnOff.on ? formatMessage({ id }) : []));
  if (names.length === 0) return undefined;
  const funcDesc = formatMessage({ id: names.length > 1 ? 'functions-desc' : 'function-desc' });
  const funcList = names.join(`${formatMessage({ id: 'common-symbol' })} `);
  return formatMessage({ id: 'layer-source-limit' }, { funcList, funcDesc });
}
