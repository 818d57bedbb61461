import { KitCollapse } from '../../../kit/controls/buttonAndCollapse';
import { useFold } from '../../../kit/form/useFold';

interface FactsSectionProps {
  /** Remembers under this name whether the section is folded. */
  name: string;
  title: string;
  facts: readonly (readonly [label: string, value: string])[];
}

/** Facts to read, in a section that folds like one of settings. */
export function FactsSection({ name, title, facts }: FactsSectionProps) {
  const [isFolded, fold] = useFold(name);
  return (
    <KitCollapse
      className="fenn-section"
      size="small"
      bordered={false}
      activeKey={isFolded ? [] : [name]}
      onChange={(open) => fold(open.length === 0)}
    >
      <KitCollapse.Panel key={name} header={<span className="fenn-section-title">{title}</span>}>
        <dl data-facts={name}>
          {facts.map(([label, value]) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      </KitCollapse.Panel>
    </KitCollapse>
  );
}
