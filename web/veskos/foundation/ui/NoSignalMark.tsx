import { useFormatMessage } from './PageLanguage';

/** The mark of a source without a signal. */
export function NoSignalMark() {
  return <mark className="tag trouble">{useFormatMessage()({ id: 'device-io-nosignal' })}</mark>;
}
