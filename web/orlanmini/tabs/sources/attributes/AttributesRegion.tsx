import { useReducer } from 'react';
import { ScreenType } from '../../../../veskos/foundation/enums/screen';
import { useFormatMessage } from '../../../messages/lookup';
import { FunctionSource } from '../faders/FunctionSource';
import type { RegionProps } from '../regionProps';
import { useChosenScreen } from '../switcher/selection';
import { useSwitcherStore } from '../switcher/switcherStore';
import { PortBackup } from './PortBackup';
import { SelectedBorder } from './SelectedBorder';
import { SelectedPlace } from './SelectedPlace';
import { useLayerFunctions } from './useLayerFunctions';
import './attributesRegion.css';

/** Shows the settings of the selected layers, or else those of the screen. */
export function AttributesRegion({ obstacle }: RegionProps) {
  const formatMessage = useFormatMessage();
  const device = useSwitcherStore((state) => state.device);
  const screen = useChosenScreen();
  const functions = useLayerFunctions();
  // The fields show what the layers have only once they are left. Until then, small steps have to add up in them.
  const [leaveCount, noteLeave] = useReducer((count: number) => count + 1, 0);
  const selection = functions?.layers.map(({ layerId }) => layerId).join();
  return (
    <section className="attributes-region" aria-label={formatMessage({ id: 'edit-layer-attr' })}>
      {functions ? (
        <FunctionSource onLeave={noteLeave}>
          {/* The key contains the selection, because what is typed for some layers must never reach others. */}
          <SelectedPlace key={`place ${selection}`} functions={functions} obstacle={obstacle} leaveCount={leaveCount} />
          <SelectedBorder
            key={`border ${selection}`}
            functions={functions}
            obstacle={obstacle}
            leaveCount={leaveCount}
          />
        </FunctionSource>
      ) : (
        <>
          <p className="quiet">{formatMessage({ id: 'mini-attributes-none' })}</p>
          {device && screen?.screenIdObj.type === ScreenType.LED && (
            <PortBackup key={screen.guid} device={device} screen={screen} obstacle={obstacle} />
          )}
        </>
      )}
    </section>
  );
}
