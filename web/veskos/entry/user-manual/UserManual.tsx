import manual from 'virtual:user-manual';
import './userManual.css';

/** The manual, which the build makes from the project's own description. */
export function UserManual() {
  return <article className="user-manual" lang="en" dangerouslySetInnerHTML={{ __html: manual }} />;
}
