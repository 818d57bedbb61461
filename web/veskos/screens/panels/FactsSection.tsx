import { FoldingSection } from '../../../kit/form/SettingSection';
import type { MessageId } from '../../foundation/messages/lookup';

interface FactsSectionProps {
  name: string;
  titleId: MessageId;
  facts: readonly (readonly [label: string, value: string])[];
}

/** Facts to read, in a section that folds like one of settings. */
export const FactsSection = ({ name, titleId, facts }: FactsSectionProps) => (
  <FoldingSection titleId={titleId}>
    <dl data-facts={name}>
      {facts.map(([label, value]) => (
        <div key={label}>
          <dt>{label}</dt>
          <dd className="ellipsis" title={value}>
            {value}
          </dd>
        </div>
      ))}
    </dl>
  </FoldingSection>
);
