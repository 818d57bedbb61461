import { useRef, useState } from 'react';
import { InputByte } from '../../../kit/controls/textInputs';
import { toast } from '../../../kit/toast/toast';
import { ScreenAttrKey } from '../../foundation/enums/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { NAME_MAX_BYTES } from '../../foundation/ui/TextField';
import { findNameFlaw, kindOf, listNamesakes } from '../lifecycle/screenNames';
import { emitScreenAttr } from './screenAttrHandlers';

/** The field for the name of a screen. Enter or leaving the field saves it, Escape gives it up. */
export function ScreenNameSection({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const [typed, setTyped] = useState<string>();
  const isGivenUp = useRef(false);
  const flawOf = (name: string) => findNameFlaw(name, listNamesakes(kindOf(screen), screen.guid));
  const nameKey = screen.isSuperScreen ? ScreenAttrKey.superScreenName : ScreenAttrKey.screenName;
  const flaw = typed === undefined ? undefined : flawOf(typed);

  function finish(): void {
    if (typed !== undefined && !isGivenUp.current) {
      if (flaw) toast.warning(formatMessage({ id: flaw }));
      else void emitScreenAttr(nameKey, { guid: screen.guid, name: typed.trim() });
    }
    isGivenUp.current = false;
    setTyped(undefined);
  }

  return (
    <section>
      <label htmlFor="screen-attr-name">{formatMessage({ id: 'screen-attribute-screen-name' })}</label>
      <InputByte
        id="screen-attr-name"
        isTrim={false}
        maxLength={NAME_MAX_BYTES}
        status={flaw ? 'error' : undefined}
        value={typed ?? (screen.name || `${formatMessage({ id: 'screen-name' })}1`)}
        onChange={({ target }) => setTyped(target.value)}
        onBlur={finish}
        onKeyDown={({ key, currentTarget, nativeEvent }) => {
          if (key !== 'Escape' || nativeEvent.isComposing) return;
          isGivenUp.current = true;
          currentTarget.blur();
        }}
      />
      {flaw && <span className="flaw">{formatMessage({ id: flaw })}</span>}
    </section>
  );
}
