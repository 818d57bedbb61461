import { useServiceReading } from '../../device/hooks/useServiceReading';
import { keptDocuments, keptPictures, keptTimecode } from '../../device/reports/serviceData';
import { listInOrder, readSlideshow } from '../../devices/smartScreen/pictures/slideshow';
import { LiveTimecode } from '../../devices/smartScreen/timecode/LiveTimecode';
import { useTimecodeSupport } from '../../devices/smartScreen/timecode/useTimecodeSupport';
import { getServicePictureUrl } from '../../foundation/config/serviceAddress';
import { OnOff } from '../../foundation/enums/screen';
import { fileListState, picturePollingState } from '../../foundation/stores/consoleAtoms';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useSlides } from './useSlides';
import '../../foundation/ui/sharedLook.css';
import './smartScreen.css';

/** Has the browser show a page of a document as a whole, without its own controls. */
const WHOLE_PAGE = '#toolbar=0&navpanes=0&view=Fit';

/** The open document, or else the pictures in turn, above the running timecode. */
export function SmartScreen() {
  const polling = useAtomValue(picturePollingState);
  const openDocument = useAtomValue(fileListState).fileList.find(({ openStatus }) => openStatus === OnOff.on);
  const pictures = useServiceReading(keptPictures.read);
  const documents = useServiceReading(keptDocuments.read);
  const isEmpty = pictures.isRead && documents.isRead && polling.pictureList.length === 0;
  return (
    <div className="smart-screen-show">
      <div className="stage">
        {openDocument ? (
          <iframe title={openDocument.name} src={getServicePictureUrl(openDocument.relativePath) + WHOLE_PAGE} />
        ) : (
          <Slides />
        )}
        {isEmpty && !openDocument && <NothingToShow />}
      </div>
      {useTimecodeSupport() && <Timecode />}
    </div>
  );
}

function Slides() {
  const polling = useAtomValue(picturePollingState);
  const { switchEffect, switchSpeed } = readSlideshow(polling);
  const pictures = listInOrder(polling).map(({ id, path }) => ({ id, address: getServicePictureUrl(path) }));
  const { current, previous } = useSlides(pictures, polling.startId, switchSpeed);
  return [previous, current].map(
    (slide) =>
      slide && (
        <img
          key={slide.turn}
          src={slide.address}
          alt=""
          data-picture={slide.id}
          data-effect={switchEffect}
          data-state={slide === current ? 'shown' : 'leaving'}
        />
      ),
  );
}

const NothingToShow = () => <NoSelectionView message={useFormatMessage()({ id: 'dorazi-nothing-to-show' })} />;

function Timecode() {
  useServiceReading(keptTimecode.read);
  return (
    <footer>
      <LiveTimecode />
    </footer>
  );
}
