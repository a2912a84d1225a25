/*
 * Gives the submission and the transfer the policy that fits their store's edition.
 */
import { ConfigStore } from '../store/config-store';
import { HubPolicy } from './edition-policy';
import { proPolicy } from './pro-policy';
import { standardPolicy } from './standard-policy';

export const HUB_POLICIES: Record<ConfigStore['edition'], HubPolicy> = {
  standard: standardPolicy,
  pro: proPolicy,
};
