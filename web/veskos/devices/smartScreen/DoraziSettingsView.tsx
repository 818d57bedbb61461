import { SmartFileList } from './documents/SmartFileList';
import { StaticPictureManager } from './pictures/StaticPictureManager';
import { TimecodePanel } from './timecode/TimecodePanel';
import { useTimecodeSupport } from './timecode/useTimecodeSupport';
import './smartScreen.css';

/** The tab for the console's smart screen: its pictures, its documents, and the timecode below them. */
export function DoraziSettingsView() {
  const isTimecodeSupported = useTimecodeSupport();
  return (
    <div className="smart-screen">
      <StaticPictureManager />
      <SmartFileList />
      {isTimecodeSupported && (
        <>
          <hr />
          <TimecodePanel />
        </>
      )}
    </div>
  );
}
