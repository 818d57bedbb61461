import manual from 'virtual:user-manual';
import './userManual.css';

/** The user manual, which the build makes from the project's README. */
export function UserManual() {
  return <article className="user-manual" lang="en" dangerouslySetInnerHTML={{ __html: manual }} />;
}
