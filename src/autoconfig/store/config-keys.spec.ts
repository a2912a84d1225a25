/*
 * Pins down which flat keys the configuration vocabulary accepts, and as what. Three word lists
 * hold value keys, list lengths and near misses, and each word goes through both predicates, so a
 * key cannot pass as the wrong kind. A separate test covers array paths, which are recognised
 * partly by name alone.
 */
import { describe, expect, it } from 'vitest';
import { isCountKey, isKnownArrayPath, isKnownLegacyKey } from './config-keys';

/**
 * Includes the edges of the ranges, such as dir.11, warn.1000 and light.period.0, and keys like
 * weatherlight that hold a value as well as fields.
 */
const VALUE_KEYS = `version weatherlight dir.1 dir.11 warn.1000.type light.period.0.id
  templatCompany.0 templatNimbo.999 rule.1.dev rule.3.group.2.error_lux rule.6.wet
  rule.1.group.2.rule.13.pidministep weatherlight.3.lux weatherlight.time hc.3.7 hc.3.humi_code
  triggerjob.2.side_as_if triggerjob.2.side_as_if.value triggerjob.2.gnd_wet3.begin_value
  ac.br_enbale_fan ac.dk_enable_fan constraint.enable constraint.ws.1.wind_direction
  rule.1.group.1.ventilation.humidity.curtains.2.leeward.windSpeedInfluenceCurve.3.influence
  rule.1.group.1.ventilation.temperature.curtains.2.outdoorHumidityEffect.curve.1.humidityPercent`;

/**
 * Covers the irregular spellings: size alone counts rule, and groupsize has no dot before size.
 */
const COUNT_KEYS = `size rule.1.groupsize rule.3.groupsize rule.1.group.4.rule.size warn.size
  hc.size hc.3.size weatherlight.size weatherillu.2.rule.size light.period.size constraint.ds.size
  rule.1.group.1.ventilation.entry.lightTemperatureInfluenceCurve.size
  rule.1.group.1.ventilation.temperature.curtains.1.lightEffect.curve.size`;

/**
 * Each is close to a real key: an item out of range, a leading zero, an empty segment, a list
 * without a length key. The constructor entries would be found if fields were looked up in a plain
 * object instead of a map.
 */
const NO_KEYS = `warn.1001.type warn.01.type warn.0.type dir.0 dir.12 dir.size rule.01.dev rule.2.dev
  rule.7.wet rule.2.groupsize rule.size warn.1.size warn..type warn.1.type. warn.1 Version
  templatCompany.size weatherlight.thresholds triggerjob.2.side_as_if.enabled constructor
  light.constructor rule.1.group.1.ventilation.humidity.curtains.1.lightEffect.source`;

/**
 * Line breaks separate words too. A list must not start or end with whitespace, or it yields an
 * empty word.
 */
const words = (text: string) => text.split(/\s+/);

describe('the vocabulary of keys', () => {
  it.each([
    ['values', VALUE_KEYS, true, false],
    ['lengths of lists', COUNT_KEYS, false, true],
    ['no keys', NO_KEYS, false, false],
  ])('knows %s', (_, keys, isValue, isCount) => {
    for (const key of words(keys)) {
      // The key is part of the compared tuple so that a failure names it.
      expect([key, isKnownLegacyKey(key), isCountKey(key)]).toEqual([key, isValue, isCount]);
    }
  });

  it('knows where the document must hold an array', () => {
    // x.curve and foo.1.rule match by their last segment, though neither x nor foo is a known key.
    const arrays = 'rule warn light.period rule.2.group constraint.ds x.curve foo.1.rule';
    // A bare curve is no array, because names that count anywhere need a parent; group needs a
    // numbered rule before it.
    const others = 'curve dir weatherlight hc.1 group warn.1.group rule.x.group light';
    // Filtering for the exceptions makes a failure list the offending paths.
    expect(words(arrays).filter((path) => !isKnownArrayPath(path))).toEqual([]);
    expect(words(others).filter(isKnownArrayPath)).toEqual([]);
  });
});
