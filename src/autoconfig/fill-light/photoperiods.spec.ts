import { expect, test } from 'vitest';
import { ConfigStore } from '../store/config-store';
import { filledStore } from '../store/testing/filled-store';
import {
  PhotoperiodForm,
  photoperiodFault,
  readPhotoperiods,
  removePhotoperiod,
  writePhotoperiod,
} from './photoperiods';

const LAMP_3: PhotoperiodForm = { light_min: '', device: '3', light_hour: '8', light_minute: '' };

test.each<ConfigStore['edition']>(['standard', 'pro'])('photoperiods, %s edition', (edition) => {
  const store = filledStore(edition, '');
  const save = (change: Partial<PhotoperiodForm>) =>
    store.edit((draft) => writePhotoperiod(draft, { ...LAMP_3, ...change }, undefined));
  save({});
  save({ device: '1', light_hour: '24' });
  save({ device: '8', light_minute: '30' });
  save({ light_hour: '9' });
  expect(store.keys('light.period.0.').map((key) => store.get(key))).toEqual(
    expect.arrayContaining(['27', '补光灯3', '09', '00']),
  );
  store.edit((draft) => removePhotoperiod(draft, 1));
  expect(readPhotoperiods(store)).toEqual([
    { lamp: 3, name: '补光灯3', hours: '09', minutes: '00' },
    { lamp: 8, name: '补光灯8', hours: '08', minutes: '30' },
  ]);
  expect(store.get('light.period.size')).toBe('2');
});

test.each<[Partial<PhotoperiodForm>, string | undefined]>([
  [{ light_hour: '24', light_minute: '0' }, undefined],
  [{ device: '' }, '请选择设备信息'],
  [{ light_minute: '60' }, '输入有误，分钟数需小于60'],
  [{ light_hour: '1.5' }, '输入有误，分钟数需小于60'],
  [{ light_hour: '24', light_minute: '1' }, '光周期不能大于24小时'],
  [{ light_min: '5o' }, '最低光照必须是有效数值'],
])('%o', (change, fault) => {
  expect(photoperiodFault({ ...LAMP_3, ...change })).toBe(fault);
});
