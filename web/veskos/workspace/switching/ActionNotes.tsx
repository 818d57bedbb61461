import { X } from 'lucide-react';
import { useEffect } from 'react';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import {
  ACTION_TEXTS,
  type ActionNote,
  actionNotesAtom,
  areNotesShownAtom,
  forgetOutcomes,
  isPast,
  type NoteKind,
} from '../../scenes/switching/actionNotes';

const URGENCY: readonly NoteKind[] = ['working', 'waiting', 'unconfirmed', 'failed'];

const isTimed = ({ durationMs }: ActionNote) => durationMs !== undefined;

/** Says of the most urgent action what it does, to what, and why it does not get on. */
export function ActionNotes() {
  const formatMessage = useFormatMessage();
  const notes = useAtomValue(actionNotesAtom);
  useEffect(() => {
    areNotesShownAtom.set(true);
    return () => areNotesShownAtom.set(false);
  }, []);
  const describe = ({ kind, action, object }: ActionNote) =>
    formatMessage({ id: `switching-note-${kind}` }, { action: formatMessage({ id: ACTION_TEXTS[action] }), object });
  const timed = notes.findLast(isTimed);
  const [shown] = notes
    .filter((note) => !isTimed(note))
    .sort((a, b) => URGENCY.indexOf(b.kind) - URGENCY.indexOf(a.kind));
  return (
    <>
      {timed && (
        <div
          className="action-progress"
          role="progressbar"
          aria-label={describe(timed)}
          style={{ animationDuration: `${timed.durationMs}ms` }}
        />
      )}
      {shown && (
        <div className="action-note" role="alert" data-kind={shown.kind}>
          <strong title={describe(shown)}>{describe(shown)}</strong>
          {shown.reason}
          {isPast(shown) && (
            <IconButton
              size="small"
              icon={X}
              label={formatMessage({ id: 'common-operation-close' })}
              onClick={() => forgetOutcomes(shown)}
            />
          )}
        </div>
      )}
    </>
  );
}
