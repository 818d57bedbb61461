import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitInputNumber } from '../../../../kit/controls/numberInput';
import { CustomSwitch } from '../../../../kit/controls/smallControls';
import { toast } from '../../../../kit/toast/toast';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import type { Failure } from '../../../api/client/serviceReply';
import { useProjectEnd } from '../../../device/hooks/useProjectEnd';
import { describeDeviceObstacle } from '../../../device/settings/deviceRules';
import { RelayMode, RelayStrategyKind } from '../../../foundation/enums/schedule';
import { OnOff } from '../../../foundation/enums/screen';
import type { MessageId } from '../../../foundation/messages/lookup';
import type { SchedulePlan } from '../../../foundation/types/schedule';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import type { WallSchedule } from '../useWallSchedule';
import { changeStartDelay, restoreRelays, stopRelays, switchChannels } from './changeSettings';

const CHANNEL_NAMES: readonly MessageId[] = [
  'relay-channel-first',
  'relay-channel-second',
  'relay-channel-third',
  'relay-channel-fourth',
  'relay-channel-fifth',
  'relay-channel-sixth',
  'relay-channel-seventh',
  'relay-channel-eighth',
];
const LONGEST_DELAY_S = 3600;

type OwnedCard = WallSchedule['cards'][number];

/** The panel of the cards that switch the power of a wall. */
export function RelayConfigurationPanel({ wall }: { wall: WallSchedule }) {
  const formatMessage = useFormatMessage();
  return (
    <section className="plan-panel" aria-label={formatMessage({ id: 'relay-config' })}>
      <h2>{formatMessage({ id: 'relay-config' })}</h2>
      {wall.cards.length === 0 && <p className="quiet">{wall.describeEmpty('relay-config-empty-tip')}</p>}
      {wall.cards.map((card) => (
        <RelayCard key={`${card.sn} ${card.multiCardId}`} card={card} wall={wall} />
      ))}
    </section>
  );
}

/** The question before something is switched off. Taking the power from a wall that is on air darkens it. */
interface Question {
  titleId: MessageId;
  act(): Promise<Failure | undefined>;
  doneId?: MessageId;
}

function RelayCard({ card, wall }: { card: OwnedCard; wall: WallSchedule }) {
  const formatMessage = useFormatMessage();
  const [question, setQuestion] = useState<Question>();
  const { sn, screenId, channels } = card;
  useProjectEnd([sn], () => setQuestion(undefined));
  const relay = wall.relays.find((one) => one.sn === sn && one.screenId === screenId);
  const isStopped = relay?.adjustMode === RelayMode.stopped;
  const deviceObstacle = describeDeviceObstacle('setting', sn);
  const stopObstacle = describeDeviceObstacle('rescue', sn);
  const obstacle = deviceObstacle ?? (isStopped ? formatMessage({ id: 'plan-relays-stopped' }) : undefined);
  const isDisabled = obstacle !== undefined;
  const all = channels.map(({ index }) => index);

  /** Says when something is done. Of a refusal the setting has told by then, so a dialog has nothing to add. */
  async function carryOut(act: () => Promise<Failure | undefined>, doneId?: MessageId): Promise<undefined> {
    const failure = await act();
    if (!failure && doneId) toast.success(formatMessage({ id: doneId }));
  }

  return (
    <div className="relay-card">
      <div className="tools">
        {card.name && <strong>{card.name}</strong>}
        <span title={formatMessage({ id: 'relay-config-start-delay-tip' })}>
          {formatMessage({ id: 'relay-config-start-delay' })}
        </span>
        <KitInputNumber
          aria-label={formatMessage({ id: 'relay-config-start-delay' })}
          min={0}
          max={LONGEST_DELAY_S}
          precision={0}
          suffix={formatMessage({ id: 'switch-effect-time-unit' })}
          disabled={deviceObstacle !== undefined || !relay}
          value={relay?.startDelay ?? 0}
          onBlur={(value) => {
            if (value !== undefined && value !== relay?.startDelay)
              void changeStartDelay([{ sn, id: screenId }], () => value);
          }}
        />
        <span className="spring" />
        <KitButton
          disabled={isDisabled}
          title={obstacle}
          onClick={() => void carryOut(() => switchChannels(sn, card, all, OnOff.on), 'relay-config-all-enabled')}
        >
          {formatMessage({ id: 'relay-config-start-all' })}
        </KitButton>
        <KitButton
          disabled={isDisabled}
          title={obstacle}
          onClick={() =>
            setQuestion({
              titleId: 'relay-config-stop-all',
              act: () => switchChannels(sn, card, all, OnOff.off),
              doneId: 'relay-config-all-stopped',
            })
          }
        >
          {formatMessage({ id: 'relay-config-stop-all' })}
        </KitButton>
        {isStopped ? (
          <KitButton
            type="primary"
            data-command="restore-relays"
            disabled={stopObstacle !== undefined}
            title={stopObstacle}
            onClick={() => void carryOut(() => restoreRelays(sn, screenId))}
          >
            {formatMessage({ id: 'relay-config-restore-all' })}
          </KitButton>
        ) : (
          <KitButton
            danger
            data-command="stop-relays"
            disabled={stopObstacle !== undefined}
            title={stopObstacle}
            // This button asks nothing: an emergency leaves no time for questions, and all of it can be taken back.
            onClick={() => void carryOut(() => stopRelays(sn, screenId), 'relay-config-all-stopped')}
          >
            {formatMessage({ id: 'relay-config-emergency-stop' })}
          </KitButton>
        )}
      </div>
      {isStopped && <p role="status">{formatMessage({ id: 'plan-relays-stopped' })}</p>}
      <table>
        <caption>{formatMessage({ id: 'power-channels' })}</caption>
        <thead>
          <tr>
            <th>{formatMessage({ id: 'relay-config-circuit-number' })}</th>
            <th>{formatMessage({ id: 'relay-config-relay-switch' })}</th>
            <th>{formatMessage({ id: 'relay-config-strategy-status' })}</th>
            <th>{formatMessage({ id: 'relay-config-strategy-type' })}</th>
            <th>{formatMessage({ id: 'relay-config-strategy' })}</th>
            <th>{formatMessage({ id: 'relay-config-strategy-operation' })}</th>
          </tr>
        </thead>
        <tbody>
          {channels.map(({ index, state }) => {
            const nameId = CHANNEL_NAMES[index];
            const name = nameId
              ? formatMessage({ id: nameId })
              : formatMessage({ id: 'relay-channel' }, { channelIndex: index + 1 });
            const plans = wall.plans.filter((plan) => switchesChannel(plan, card, index));
            const types = new Set(plans.map((plan) => formatMessage({ id: STRATEGY_TYPES[kindOf(plan)] })));
            return (
              <tr key={index} data-channel={index}>
                <td>{name}</td>
                <td>
                  <CustomSwitch
                    aria-label={name}
                    disabled={isDisabled}
                    title={obstacle}
                    checked={state}
                    checkedValue={OnOff.on}
                    uncheckedValue={OnOff.off}
                    onChange={(next) => {
                      const act = () => switchChannels(sn, card, [index], next);
                      if (next === OnOff.on) void carryOut(act);
                      else setQuestion({ titleId: 'relay-config-relay-switch', act });
                    }}
                  />{' '}
                  {formatMessage({ id: state === OnOff.on ? 'relay-config-power-on' : 'relay-config-stopped' })}
                </td>
                <td>
                  {formatMessage({
                    id: plans.length > 0 ? 'relay-config-strategy-configured' : 'relay-config-strategy-not-configured',
                  })}
                </td>
                <td>{[...types].join(', ')}</td>
                <td>
                  {plans.map((plan) => (
                    <KitButton
                      key={plan.id}
                      type="link"
                      size="small"
                      disabled={wall.obstacle !== undefined}
                      title={wall.obstacle}
                      onClick={() => wall.edit(plan)}
                    >
                      {formatMessage({ id: STRATEGY_NAMES[kindOf(plan)] })}
                    </KitButton>
                  ))}
                </td>
                <td>
                  <KitButton
                    size="small"
                    disabled={wall.obstacle !== undefined}
                    title={wall.obstacle}
                    onClick={() => wall.plan(card, index)}
                  >
                    {formatMessage({ id: 'create-plan' })}
                  </KitButton>
                </td>
              </tr>
            );
          })}
        </tbody>
      </table>
      {question && (
        <ActionDialog
          titleId={question.titleId}
          isDangerous
          act={() => carryOut(question.act, question.doneId)}
          onClose={() => setQuestion(undefined)}
        >
          <p>{formatMessage({ id: 'plan-power-off-question' }, { screen: wall.name })}</p>
        </ActionDialog>
      )}
    </div>
  );
}

const STRATEGY_TYPES: Record<RelayStrategyKind, MessageId> = {
  [RelayStrategyKind.time]: 'relay-config-strategy-time',
  [RelayStrategyKind.temperature]: 'relay-config-strategy-temperature',
  [RelayStrategyKind.humidity]: 'control-type-humidity',
};
const STRATEGY_NAMES: Record<RelayStrategyKind, MessageId> = {
  [RelayStrategyKind.time]: 'relay-time-strategy',
  [RelayStrategyKind.temperature]: 'relay-temperature-strategy',
  [RelayStrategyKind.humidity]: 'relay-humidity-strategy',
};

const kindOf = ({ relayStrategy }: SchedulePlan) => relayStrategy?.controlMode ?? RelayStrategyKind.time;

const switchesChannel = ({ sn, relayStrategy }: SchedulePlan, card: OwnedCard, index: number) =>
  sn === card.sn && relayStrategy?.multiCardId === card.multiCardId && relayStrategy.channelIndex === index;
