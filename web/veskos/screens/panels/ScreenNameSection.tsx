import { InputByte } from '../../../kit/controls/textInputs';
import { useTypedText } from '../../../kit/controls/useTypedText';
import { toast } from '../../../kit/toast/toast';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { NAME_MAX_BYTES } from '../../foundation/ui/TextField';
import { renameScreen } from '../lifecycle/renameScreen';
import { findNameFlaw, kindOf, listNamesakes } from '../lifecycle/screenNames';

/** The field for the name of a screen. Enter or leaving the field saves it, Escape gives it up. */
export function ScreenNameSection({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const flawOf = (name: string) => findNameFlaw(name, listNamesakes(kindOf(screen), screen.guid));
  const { typed, field } = useTypedText({
    value: screen.name || `${formatMessage({ id: 'screen-name' })}1`,
    take(name) {
      const refused = flawOf(name);
      if (refused) toast.warning(formatMessage({ id: refused }));
      else void renameScreen(screen.guid, name);
      return undefined;
    },
  });
  const flaw = typed === undefined ? undefined : flawOf(typed);

  return (
    <section>
      <label htmlFor="screen-attr-name">{formatMessage({ id: 'screen-attribute-screen-name' })}</label>
      <InputByte
        {...field}
        id="screen-attr-name"
        isTrim={false}
        maxLength={NAME_MAX_BYTES}
        status={flaw ? 'error' : undefined}
      />
      {flaw && <span className="flaw">{formatMessage({ id: flaw })}</span>}
    </section>
  );
}
