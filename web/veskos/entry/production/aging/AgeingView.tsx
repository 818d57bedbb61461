import { useBenchSession } from '../runner/benchSession';
import { useProductionText } from '../runner/productionText';
import type { AgeingRound } from './ageingRounds';

/** The round that is under way, and what the device shows in it. */
export function AgeingView({ state }: { state: AgeingRound | undefined }) {
  const format = useProductionText();
  if (!state) return null;
  return (
    <p data-round={state.round}>
      {format({ id: 'production-console-round' }, { round: state.round })} · {state.shown}
    </p>
  );
}

/** The connectors of a device that have lost their signal while it was aged. */
export function SourceDropStatistics() {
  const format = useProductionText();
  const drops = useBenchSession((session) => session.drops);
  return (
    <dl className="test-statistics" data-panel="source-drops">
      <div>
        <dt>{format({ id: 'production-drop-source-statistics' })}</dt>
        <dd>{drops.reduce((sum, { count }) => sum + count, 0)}</dd>
      </div>
      {drops.map(({ interfaceId, name, count, atMs }) => (
        <div key={interfaceId}>
          <dt className="ellipsis" title={name}>
            {name}
          </dt>
          <dd>
            {new Date(atMs).toLocaleTimeString([], { hour12: false })} · {count} ×
          </dd>
        </div>
      ))}
    </dl>
  );
}
