import { ConfigStore } from '../../store/config-store';

/** In what the editions differ about a period's air conditioner and fan. */
export interface PanelPolicy {
  /** They are chosen on a tab of their own, else in a menu; there an air conditioner in use opens by itself. */
  readonly hasOwnTab: boolean;
  /** An air conditioner's temperature that the period never had must be typed first. */
  readonly needsTemperatures: boolean;
  /** What an emptied temperature counts as; '' removes it. */
  readonly emptiedTemperature: '0' | '';
  /** Said when the fan's settings are stored. */
  readonly fanSaved: string | undefined;
}

export const PANEL_POLICIES: Readonly<Record<ConfigStore['edition'], PanelPolicy>> = {
  pro: {
    hasOwnTab: true,
    needsTemperatures: false,
    emptiedTemperature: '',
    fanSaved: '变频风机配置已经存入本地缓存',
  },
  standard: {
    hasOwnTab: false,
    needsTemperatures: true,
    emptiedTemperature: '0',
    fanSaved: undefined,
  },
};
