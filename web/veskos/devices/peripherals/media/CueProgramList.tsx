/*
 * Lists the programmes of a media server, headed by an extra row for freeing keys, and opens the
 * desk's preset keys beside the row that is clicked. Releasing a key there runs act, which does
 * nothing, sends a request, or stores key and programme as a pending overwrite. The pending pair
 * draws the question, and its confirmation sends the binding directly. Meanwhile the pair is
 * compared with the live keys, and is dropped when the key's text changes.
 */
import { Checkbox, Popover } from 'antd';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { tellUnder } from '../../../api/changes/tellRefusal';
import { useGetCue } from '../../../desk/media/mediaLists';
import { MediaServerType } from '../../../foundation/enums/peripherals';
import type { KeyButton } from '../../../foundation/types/deskKeys';
import type { MediaProgramRecord, MediaServerDetail } from '../../../foundation/types/peripherals';
import { FactList } from '../../../foundation/ui/FactList';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { bindCue, chooseCueKeyAction, unbindCue } from './bindCue';
import { CueKeyPanel, type PresetKeys } from './CueKeyPanel';

/** The id of the row that frees a key and stands for no programme. */
const NONE = 'NULL';
/**
 * Programme ids are numbers, so the text id of the extra row can never equal one of them.
 */
type Row = number | typeof NONE;

/** The programmes of a media server. A click on one opens the keys to which it can be bound. */
export function CueProgramList({ server, keys }: { server: MediaServerDetail; keys: PresetKeys }) {
  const formatMessage = useFormatMessage();
  const { cueList } = useGetCue();
  const [isNonemptyOnly, setNonemptyOnly] = useState(false);
  const [openRow, setOpenRow] = useState<Row>();
  const [overwriting, setOverwriting] = useState<{ programme: MediaProgramRecord; key: KeyButton }>();
  const { serverId } = server;
  const isAudio = server.type === MediaServerType.audio;
  // Looks up, on each render, what the key in question shows now. The result is undefined when
  // that key is not among the drawn ones, which also counts as a change below.
  const liveText = keys.keyBoardData
    .flatMap(({ children }) => children)
    .find(({ key }) => key === overwriting?.key.key)?.text;

  // Once another console has bound the key, or the desk has turned its page, a Yes would cost a programme that the
  // question does not name.
  useEffect(() => {
    // The stored key keeps the text it had when it was released. If that was "Opening film" and
    // the same key now shows "Closing film", the two differ and the question closes.
    if (overwriting && liveText !== overwriting.key.text) setOverwriting(undefined);
  }, [overwriting, liveText]);

  // Handles a key released in the popover of a row. The extra row passes no programme, which is
  // what turns the request into an unbinding.
  async function act(key: KeyButton, programme: MediaProgramRecord | undefined): Promise<void> {
    const action = chooseCueKeyAction(key, keys.isHasCueBind(key.key), programme !== undefined);
    if (!action) return;
    // Freeing a key leaves the popover open, so that several keys can be freed one after another.
    // Binding or asking closes it.
    if (action !== 'unbind') setOpenRow(undefined);
    // Returns before any request is sent, so the key keeps its programme until the question is
    // answered.
    if (action === 'ask' && programme) return setOverwriting({ programme, key });
    const failure = await (programme ? bindCue(serverId, programme, key.key) : unbindCue(serverId, key.key));
    if (failure) tellUnder('media-cue-bind-title')(failure);
  }

  const shown = cueList.filter(({ isEmpty }) => !isNonemptyOnly || isEmpty);
  // The extra row is put in after filtering, so it stays at the top whatever the checkbox says.
  const rows: { id: Row; programme?: MediaProgramRecord }[] = [
    { id: NONE },
    ...shown.map((programme) => ({ id: programme.programId, programme })),
  ];
  // A popover that reports its closing clears the open row only if that row is still its own. When
  // row 5 is clicked while row 2 is open, a late closing of row 2 therefore leaves row 5 open.
  return (
    <section className="cue-programs">
      <header>
        <FactList
          className="facts"
          facts={[
            [
              'media-device-name',
              formatMessage({ id: isAudio ? 'media-panel-audio-title' : 'media-panel-media-title' }),
            ],
            ['media-external-name', server.name],
            ['media-device-ip', server.ip],
            ['media-external-attr', server.version],
          ]}
        />
        <Checkbox checked={isNonemptyOnly} onChange={({ target }) => setNonemptyOnly(target.checked)}>
          {formatMessage({ id: 'media-cue-empty' })}
        </Checkbox>
      </header>
      <ul>
        {rows.map(({ id, programme }) => (
          <li key={id}>
            <Popover
              trigger="click"
              placement="right"
              destroyOnHidden
              open={openRow === id}
              onOpenChange={(isOpen) => setOpenRow((open) => (isOpen ? id : open === id ? undefined : open))}
              content={
                <CueBinding onClose={() => setOpenRow(undefined)}>
                  <CueKeyPanel keys={keys} onKeyUp={(key) => void act(key, programme)} />
                </CueBinding>
              }
            >
              <button type="button" className="list-row" data-program={id} data-selected={openRow === id}>
                <span className="ellipsis" title={programme?.programName}>
                  {programme ? programme.programName : NONE}
                </span>
              </button>
            </Popover>
          </li>
        ))}
      </ul>
      {overwriting && (
        <ActionDialog
          titleId="media-cue-bind-title"
          okId="common-action-yes"
          cancelId="common-action-no"
          act={() => bindCue(serverId, overwriting.programme, overwriting.key.key)}
          onClose={() => setOverwriting(undefined)}
        >
          <p className="overwritten-cue">
            {formatMessage({ id: 'media-cue-bind-cover-tips1' })}
            <strong>{overwriting.key.text}</strong>
            {formatMessage({ id: 'media-cue-bind-cover-tips2' })}
          </p>
          <p className="quiet">
            {overwriting.key.text} → {overwriting.programme.programName}
          </p>
        </ActionDialog>
      )}
    </section>
  );
}

/**
 * The keys for one programme. This part takes the focus, so that its keys can be reached from the row that has opened
 * it.
 */
function CueBinding({ onClose, children }: { onClose(): void; children: ReactNode }) {
  const formatMessage = useFormatMessage();
  const panel = useRef<HTMLDivElement>(null);
  const title = formatMessage({ id: 'media-cue-bind-title' });
  // Runs once per mount. The popover destroys its content when hidden, so each opening mounts this
  // part anew and takes the focus again. The tabIndex of -1 lets the div receive focus from code,
  // and Escape pressed on a key inside bubbles up to its handler.
  useEffect(() => panel.current?.focus(), []);
  return (
    <div
      ref={panel}
      className="cue-binding"
      role="dialog"
      aria-label={title}
      tabIndex={-1}
      onKeyDown={({ key }) => key === 'Escape' && onClose()}
    >
      <header>
        <h2>{title}</h2>
        <IconButton
          icon="icon-close-line"
          label={formatMessage({ id: 'common-operation-close' })}
          onClick={() => onClose()}
        />
      </header>
      <p className="quiet">{formatMessage({ id: 'media-cue-bind-sub-title' })}</p>
      {children}
    </div>
  );
}
