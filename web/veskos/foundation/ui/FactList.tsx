import type { ReactNode } from 'react';
import type { MessageId } from '../messages/lookup';
import { useFormatMessage } from './PageLanguage';

interface FactListProps {
  className: string;
  facts: readonly (readonly [labelId: MessageId, value: ReactNode])[];
  /** The text for a missing value. Without this text, facts without a value are left out. */
  unknown?: string;
}

/** A list of facts to read, each beside its name. */
export function FactList({ className, facts, unknown }: FactListProps) {
  const formatMessage = useFormatMessage();
  return (
    <dl className={className}>
      {facts.map(
        ([id, value]) =>
          (value || unknown) && (
            <div key={id}>
              <dt>{formatMessage({ id })}</dt>
              <dd>{value || unknown}</dd>
            </div>
          ),
      )}
    </dl>
  );
}
