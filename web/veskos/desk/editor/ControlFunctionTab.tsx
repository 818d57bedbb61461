import { Cascader } from 'antd';
import { useMemo } from 'react';
import { useStore } from 'zustand';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { CustomSwitch } from '../../../kit/controls/smallControls';
import { FoldingSection } from '../../../kit/form/SettingSection';
import type { ControlKind } from '../../foundation/enums/desk';
import type { MessageId } from '../../foundation/messages/lookup';
import type { BindEvent, CustomBind } from '../../foundation/types/deskConfig';
import type { DeskLever } from '../../foundation/types/deskKeys';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { MIDI_FUNCTION_TABLE } from '../../sync/binding/midiFunctions';
import { findNodePath, type TitledNode, titlePathsOf, translateTreeTitles } from '../areas/titlePaths';
import { CustomConfigStore } from '../stores/customConfigStore';
import { refreshConflicts } from './controlConflicts';
import { onRemoveCustomBind, resetEventAttr, toggleOpen } from './controlEvents';
import { findCustomBind } from './deskControls';
import { changeDraft, movePrecondition } from './editorActions';
import { PRECONDITION_TREE } from './preconditionTree';
import './controlTabs.css';

interface ControlFunctionTabProps {
  control: DeskLever;
  kind: ControlKind.knob | ControlKind.pushRod;
}

/** The tab that says what a knob or fader does, and where in the console it does each of it. */
export function ControlFunctionTab({ control, kind }: ControlFunctionTabProps) {
  const formatMessage = useFormatMessage();
  const draftConfig = useStore(CustomConfigStore, (state) => state.draftConfig);
  const customBinds = useMemo(() => refreshConflicts(draftConfig?.customBinds ?? []), [draftConfig?.customBinds]);
  const bind = findCustomBind(control.index, kind, { customBinds });
  if (!bind || bind.bindEventList.length === 0) {
    return <p className="tab-note">{formatMessage({ id: 'no-bind' })}</p>;
  }

  return (
    <div className="control-tab">
      <FoldingSection
        titleId="event-setting"
        tools={
          <CustomSwitch
            size="small"
            aria-label={formatMessage({ id: 'event-setting' })}
            checked={bind.open}
            onChange={(isOpen) => changeDraft((config) => toggleOpen(config, bind, isOpen))}
          />
        }
      >
        {bind.bindEventList.map((event, position) => (
          // The key keeps a card in place while its place in the console is chosen, or the list of places would close.
          <EventCard key={`${event.event}/${position}`} bind={bind} event={event} position={position} />
        ))}
      </FoldingSection>
      <KitButton
        size="small"
        onClick={() =>
          changeDraft((config) => resetEventAttr(config, bind, CustomConfigStore.getState().defaultConfig))
        }
      >
        {formatMessage({ id: 'common-action-reset' })}
      </KitButton>
    </div>
  );
}

interface EventCardProps {
  bind: CustomBind;
  event: BindEvent;
  position: number;
}

function EventCard({ bind, event, position }: EventCardProps) {
  const formatMessage = useFormatMessage();
  const places = useMemo(() => translateTreeTitles(PRECONDITION_TREE, formatMessage), [formatMessage]);
  const title = `${formatMessage({ id: 'event-setting' })}${position + 1}`;
  const placeId = `event-place-${position}`;
  const conflict = bind.bindEventList.findIndex((other) => event.conflictIds?.includes(other.event));
  const place = titlePathsOf(places, event.midiPreCondition).find(Boolean) ?? '';

  return (
    <section className="event-card" aria-label={title}>
      <header>
        <h3>{title}</h3>
        <IconButton
          size="small"
          icon="icon-shanchu"
          label={formatMessage({ id: 'delete' })}
          disabled={!bind.open}
          onClick={() => changeDraft((config) => onRemoveCustomBind(config, bind, position))}
        />
      </header>
      <dl>
        <dt>{formatMessage({ id: 'common-check-object' })}</dt>
        <dd>{useFunctionTitle(event)}</dd>
        <dt id={placeId}>{formatMessage({ id: 'precondition' })}</dt>
        <dd>
          <Cascader<PlaceOption>
            className="event-place"
            size="small"
            aria-labelledby={placeId}
            title={place}
            allowClear={false}
            suffixIcon={<KitIcon type="icon-arrow-down-s-line" className="select-suffix-icon" />}
            changeOnSelect
            disabled={!bind.open}
            status={conflict < 0 ? undefined : 'error'}
            options={toOptions(places)}
            value={findNodePath(places, event.midiPreCondition).map(({ value }) => value)}
            displayRender={() => place}
            onChange={(path) => {
              const chosen = Number(path.at(-1));
              if (chosen) movePrecondition(bind, position, chosen);
            }}
          />
          {conflict >= 0 && (
            <p className="flaw" role="alert">
              {formatMessage({ id: 'precondition-conflict' }, { index: conflict + 1 })}
            </p>
          )}
        </dd>
      </dl>
    </section>
  );
}

interface PlaceOption {
  value: string | number;
  label: string;
  children?: PlaceOption[];
}

const toOptions = (places: readonly TitledNode[]): PlaceOption[] =>
  places.map(({ value, title, children }) => ({
    value,
    label: title,
    ...(children && { children: toOptions(children) }),
  }));

/** Gives the group and the name of what a knob or fader moves. */
function useFunctionTitle({ event }: BindEvent): string {
  const formatMessage = useFormatMessage();
  const definition = MIDI_FUNCTION_TABLE[Number(event)];
  if (!definition) return String(event);
  const { functionType, title } = definition;
  return [functionType, title].map((id) => formatMessage({ id: id as MessageId })).join('/');
}
