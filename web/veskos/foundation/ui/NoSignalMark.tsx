import { useFormatMessage } from './PageLanguage';

/** Marks something that shows nothing, because its source has no signal. */
export function NoSignalMark() {
  return <mark className="tag trouble">{useFormatMessage()({ id: 'device-io-nosignal' })}</mark>;
}
