import { ConfigStore } from './store/config-store';

/** Where the pages of each edition stand, and where they return to. */
export const HUB_ROUTES: Record<ConfigStore['edition'], string> = {
  standard: 'auto-config',
  pro: 'auto-config2',
};
