import { Tooltip } from 'antd';
import type { ReactNode } from 'react';
import { useKitMessage } from '../config/useKitMessage';
import { KitCollapse } from '../controls/buttonAndCollapse';
import { KitIcon } from '../controls/iconFont';
import { CustomSwitch } from '../controls/smallControls';
import { colon } from '../locale/colon';
import { applyByEnter } from './applyByEnter';
import { FieldRows } from './FieldRows';
import type { Section } from './section';
import { useFold } from './useFold';
import { type Row, useSection } from './useSection';

interface SettingSectionProps<Thing, Value> {
  section: Section<Thing, Value>;
  things: readonly Thing[];
  /** What stands behind the title, to tell sections of one kind apart. */
  note?: string;
  /** Controls above the rows, such as a picture that shows what they do. */
  above?: ReactNode;
  /** What stands right under single rows, by their unique names. */
  under?: Readonly<Record<string, ReactNode>>;
  /** Controls under all rows. */
  children?: ReactNode;
  /** Help, in place of a mere text. */
  help?: ReactNode;
  /** Puts everything in the section back to its default. Without it, only single rows can be reset. */
  onReset?(): void;
}

/** Draws a section for the things that are selected. Nothing is drawn when they support none of its fields. */
export function SettingSection<Thing, Value>(props: SettingSectionProps<Thing, Value>) {
  const { section, things, note, above, under, children, help, onReset } = props;
  const { titleId, helpId } = section;
  const message = useKitMessage();
  const { rows, header } = useSection(section, things);
  if (section.fields.length > 0 ? rows.length === 0 : !header) return null;
  // A section without rows is reset by its switch, because all its controls are its own.
  const resettable = rows.length > 0 ? rows : [header];

  const tools = (
    <>
      {help}
      {helpId && <Help text={message(helpId)} />}
      {onReset && (
        <ResetAll
          title={message(titleId)}
          isDisabled={resettable.every((row) => row?.state.obstacle)}
          onReset={onReset}
        />
      )}
      {header && <HeaderSwitch {...header} title={message(titleId)} />}
    </>
  );
  return (
    <FoldingSection titleId={titleId} note={note} tools={tools}>
      {above}
      <FieldRows rows={rows} under={under} />
      {children}
    </FoldingSection>
  );
}

interface FoldingSectionProps {
  titleId: string;
  /** What stands behind the title, to tell sections of one kind apart. */
  note?: string;
  /** Controls beside the title, which do not fold the section. */
  tools?: ReactNode;
  /** Whether the section is folded at first, for what is seldom needed. */
  startsFolded?: boolean;
  children: ReactNode;
}

/** The title of a section, by which it is folded. */
export const SectionTitle = ({ title, isFolded }: { title: string; isFolded: boolean }) => (
  <span className="fenn-section-title" title={title}>
    <KitIcon type={isFolded ? 'icon-arrow-right-s-fill' : 'icon-arrow-down-s-fill'} />
    {title}
  </span>
);

/** A section with a title that folds it. The choice is remembered. */
export function FoldingSection({ titleId, note, tools, startsFolded, children }: FoldingSectionProps) {
  const message = useKitMessage();
  const [isFolded, fold] = useFold(titleId, startsFolded);
  const title = note ? `${message(titleId)} ${note}` : message(titleId);
  return (
    <KitCollapse
      className="fenn-section"
      size="small"
      bordered={false}
      activeKey={isFolded ? [] : [titleId]}
      onChange={(open) => fold(open.length === 0)}
    >
      <KitCollapse.Panel
        key={titleId}
        collapsible="header"
        // The title is the button. An arrow would be a second one, without a name.
        showArrow={false}
        header={<SectionTitle title={title} isFolded={isFolded} />}
        extra={tools}
      >
        {/* biome-ignore lint/a11y/noStaticElementInteractions: The keys are those of the fields in it. */}
        <div className="fenn-section-rows" onKeyDown={applyByEnter}>
          {children}
        </div>
      </KitCollapse.Panel>
    </KitCollapse>
  );
}

function HeaderSwitch({ state, actions, title }: Row & { title: string }) {
  const message = useKitMessage();
  return (
    <Tooltip title={state.obstacle && message(state.obstacle)} placement="bottomRight">
      <span>
        <CustomSwitch
          size="small"
          aria-label={title}
          checked={Boolean(state.value)}
          mixed={state.mixed}
          disabled={state.obstacle !== undefined}
          onChange={actions.set}
        />
      </span>
    </Tooltip>
  );
}

function ResetAll({ title, isDisabled, onReset }: { title: string; isDisabled: boolean; onReset(): void }) {
  const message = useKitMessage();
  const label = message('common-action-reset');
  return (
    <button
      type="button"
      className="fenn-section-tool"
      aria-label={`${label}${colon()}${title}`}
      title={label}
      disabled={isDisabled}
      onClick={onReset}
    >
      <KitIcon type="icon-icon_zhongzhi" />
    </button>
  );
}

function Help({ text }: { text: string }) {
  const message = useKitMessage();
  return (
    <Tooltip title={text} trigger={['hover', 'focus']} placement="bottomRight">
      <button type="button" className="fenn-section-tool fenn-section-help" aria-label={message('form.help')}>
        <KitIcon type="icon-a-Vectorweihu" />
      </button>
    </Tooltip>
  );
}
