import type { MessageId } from '../messages/lookup';
import { useFormatMessage } from './PageLanguage';

interface FactListProps {
  className: string;
  /** A fact without a value is left out. */
  facts: readonly (readonly [labelId: MessageId, value: string | number | false | undefined])[];
}

/** Facts to read, each beside its name. */
export function FactList({ className, facts }: FactListProps) {
  const formatMessage = useFormatMessage();
  return (
    <dl className={className}>
      {facts.map(
        ([id, value]) =>
          value && (
            <div key={id}>
              <dt>{formatMessage({ id })}</dt>
              <dd>{value}</dd>
            </div>
          ),
      )}
    </dl>
  );
}
