// A baseline for what has no plain counterpart: the time that a customer is promised.
#pragma once

#include <benchmark/benchmark.h>

template <int milliseconds>
void LetPass(benchmark::State& state)
{
    for (auto _ : state)
        state.SetIterationTime(milliseconds / 1000.0);
}

// For what takes far longer to bring about than its own clock counts, and would else be repeated for minutes.
template <double (*measure)()>
void MeasureOnce(benchmark::State& state)
{
    static const double figure = measure();
    for (auto _ : state)
        state.SetIterationTime(figure);
}
