import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { useSection } from '../../../kit/form/useSection';
import { colon } from '../../foundation/messages/colon';
import type { MessageId } from '../../foundation/messages/lookup';
import { keepOnCanvas } from '../../foundation/ui/keepOnCanvas';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { nameLayer } from '../../layers/actions/layerRefs';
import { backgroundSwitchSection } from '../../layers/attributes/backgroundSettings';
import type { EditorLayer } from '../../layers/editorTypes';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findActiveBackground } from '../../layers/lookups/findActiveBackground';

/**
 * The button that switches the background of the activated screen, whatever tab the sources show. Some screens have
 * none.
 */
export function BackgroundTool() {
  const layer = useEditorStore(findActiveBackground);
  return layer && <BackgroundButton key={nameLayer(layer)} layer={layer} />;
}

function BackgroundButton({ layer }: { layer: EditorLayer }) {
  const formatMessage = useFormatMessage();
  const [row] = useSection(backgroundSwitchSection, [layer]).rows;
  if (!row) return null;
  const { value, obstacle } = row.state;
  const label = formatMessage({ id: 'layer-source-tab-text-bkg' });
  return (
    <KitButton
      type="text"
      className="background-tool"
      aria-pressed={Boolean(value)}
      title={obstacle && `${label}${colon()}${formatMessage({ id: obstacle as MessageId })}`}
      disabled={obstacle !== undefined}
      onMouseDown={keepOnCanvas}
      onClick={() => void row.actions.set(!value)}
    >
      {label}
    </KitButton>
  );
}
