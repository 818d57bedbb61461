import { useEffect, useState } from 'react';
import { vexhubXmlConsume } from '../../device/utils/xml/XmlUtils';
import { SmartFileList } from './documents/SmartFileList';
import { StaticPictureManager } from './pictures/StaticPictureManager';
import { TimecodePanel } from './timecode/TimecodePanel';
import './smartScreen.css';

/** The settings of the console's smart screen: its pictures, its documents, and the timecode below them. */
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

/** Taken for granted until the console says that it has no timecode. */
export function useTimecodeSupport(): boolean {
  const [isSupported, setSupported] = useState(true);
  useEffect(() => {
    let isOver = false;
    void vexhubXmlConsume().then((description) => {
      if (!isOver) setSupported(description.timeCode()?.number('TimeCode.Support') !== 0);
    });
    return () => {
      isOver = true;
    };
  }, []);
  return isSupported;
}
