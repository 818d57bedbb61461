import { findBrowser, requireBrowser } from '../platform/chromium/findBrowser';
import { canInstallDebianPackages, installDebianPackages } from './installDebianPackages';

/** Makes sure that there is a browser to host the windows. On Debian it installs one when it has the rights. */
export async function ensureBrowser(): Promise<void> {
  if (!findBrowser() && !process.env.VESKO_BROWSER && canInstallDebianPackages()) {
    await installDebianPackages('Chromium', ['chromium', 'chromium-sandbox', 'fonts-liberation']);
  }
  requireBrowser();
}
